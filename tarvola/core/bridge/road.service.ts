import { Injectable } from '@angular/core';
import { defer, type Observable, Subject } from 'rxjs';
import type { EventArguments, EventKey, EventName } from '#common/channel/api';
import { memberOf } from '#web/shared/objects/member-of';
import type { Bridge } from './bridge.types';

/** Chooses the road of a data operation: the desktop shell, else the phone shell, else the cloud's REST interface. */
@Injectable({ providedIn: 'root' })
export class RoadService {
  private readonly events = new Map<string, Subject<never>>();

  get desktop(): Bridge | undefined {
    return globalThis.desktop;
  }

  get phone(): Bridge | undefined {
    return globalThis.mobile;
  }

  /** The bridge of whichever shell holds the pages; nothing in a browser. */
  get bridge(): Bridge | undefined {
    return this.desktop ?? this.phone;
  }

  get isDesktop(): boolean {
    return this.desktop !== undefined;
  }

  get isPhone(): boolean {
    return !this.isDesktop && this.phone !== undefined;
  }

  get isLocal(): boolean {
    return this.bridge !== undefined;
  }

  /** The bridge, for what only a shell can do: devices, motion files, the database. */
  get shell(): Bridge {
    const { bridge } = this;
    if (!bridge) throw new Error('This needs Tarvola Desktop.');
    return bridge;
  }

  /** Takes one road. A bridge call is sent at once, a REST request only on subscription: always subscribe. */
  call<Local, Remote = Local>(
    overBridge: (bridge: Bridge) => Observable<Local>,
    overRest: () => Observable<Remote>,
  ): Observable<Local | Remote> {
    return this.bridge ? overBridge(this.bridge) : overRest();
  }

  /**
   * The arguments of each of a shell's notifications; silent where no shell sends them. A bridge cannot take a
   * listener back, so subscribers share one.
   */
  on<Key extends EventKey, Event extends EventName<Key>>(
    key: Key,
    event: Event,
  ): Observable<EventArguments<Key, Event>> {
    return defer(() => this.events.get(`${key}.${event}`) ?? this.listen(key, event));
  }

  private listen(key: string, event: string): Subject<never> {
    const notifications = new Subject<never>();
    this.events.set(`${key}.${event}`, notifications);
    const register = memberOf(memberOf(this.bridge, key), event);
    if (typeof register === 'function') register((...args: never) => notifications.next(args));
    return notifications;
  }
}

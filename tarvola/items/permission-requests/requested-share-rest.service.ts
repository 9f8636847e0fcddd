/*
 * Sends, reads, denies and withdraws share requests, through the desktop bridge or over HTTP as
 * `RoadService` decides. Requesting and withdrawing emit on a shared subject, and each stream
 * returned by `get` then reads its list again. That is how open dialogs follow a change made
 * elsewhere in the app.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, type Observable, of, startWith, Subject, switchMap, tap, throwError } from 'rxjs';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { RoadService } from '#web/core/bridge/road.service';
import { GroupRequests } from '#web/rest/user/group-requests';
import * as userApi from '#web/rest/user/user-api';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';

/** The requests by which a user asks an item's owners for a role. */
@Injectable({ providedIn: 'root' })
export class RequestedShareRestService {
  private readonly road = inject(RoadService);
  private readonly items = inject(userApi.Items);
  private readonly groups = inject(GroupRequests);

  /**
   * Carries no data. An emission tells all subscribers of `get` to read again, whatever kind they
   * follow.
   */
  readonly requestedSharesReload$ = new Subject<void>();

  requestPermission(kind: ItemTarget, ids: readonly number[], role: ShareRole = 'DATA_MANAGER'): Observable<unknown> {
    // Ownership is refused before any call is made. The error arrives through the observable, so
    // callers handle it like a failed request.
    if (role === 'OWNER') return throwError(() => new Error('Owner cannot be requested as a permission role.'));
    // The name is built from the id, not looked up: collar 4 is sent as "device 4", an animal with
    // that id as "animal 4".
    const requests = ids.map((id) => ({ id, name: `${kind === 'animal' ? 'animal' : 'device'} ${id}`, role }));
    return this.road
      .call(
        (bridge) => bridge.item.requestPermission(kind, requests),
        () => this.client(kind).sendPermissionRequestsForDevices(requests),
      )
      .pipe(tap(() => this.requestedSharesReload$.next()));
  }

  /** The user's pending requests, now and after every change. A read that fails counts as none. */
  get(kind: ItemTarget): Observable<RequestedShareDto[]> {
    // A function rather than a stored observable, so that each reload makes a new call.
    const read = () =>
      this.road.call(
        (bridge) => bridge.item.getMyRequestedShares(kind),
        () => this.client(kind).getMyRequestedShares(),
      );
    // `startWith` triggers the first read without waiting for a change, and `switchMap` discards a
    // read that a newer reload has overtaken. The error is caught inside, on the single read;
    // caught outside, one failure would end the stream and later reloads would go unnoticed.
    return this.requestedSharesReload$.pipe(
      startWith(undefined),
      switchMap(() => read().pipe(catchError(() => of([])))),
    );
  }

  deny(kind: ItemTarget, requests: readonly RequestedShareDto[]): Observable<unknown> {
    return this.road.call(
      (bridge) => bridge.item.denyRequestedShares(kind, [...requests]),
      () => this.client(kind).denyRequestedShares(requests),
    );
  }

  withdraw(kind: ItemTarget, requests: readonly RequestedShareDto[]): Observable<unknown> {
    return this.road
      .call(
        (bridge) => bridge.item.withdrawRequestedShares(kind, [...requests]),
        () => this.client(kind).withdrawRequestedShares(requests),
      )
      .pipe(tap(() => this.requestedSharesReload$.next()));
  }

  /**
   * Groups and items have separate HTTP clients, each looked up by kind.
   */
  private client(kind: ItemTarget) {
    return ItemTypeHelper.isGroup(kind) ? this.groups[kind] : this.items[kind];
  }
}

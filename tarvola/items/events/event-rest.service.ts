/*
 * Reads events, their counts and the details of an item, either over the desktop bridge or from
 * the web API. Events and counts first go through requestFor, and when it finds no item to ask
 * for, the call ends with an empty result and no request. The road is then given one callback for
 * each way and picks between them. The portions generator reads in steps from the desktop and
 * falls back on get elsewhere.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, noop, type Observable, of } from 'rxjs';
import type { EventType } from '#common/records/enumerations/event';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyEventDto, EventDetailsDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { RoadService } from '#web/core/bridge/road.service';
import * as webApi from '#web/rest/web/web-api';
import { type ItemIds, requestFor } from './request-for';

/** The tables tell rows apart by `idData`, which events that the cloud has not seen yet do not have. */
function numbered(rows: AnyEventDto[]): AnyEventDto[] {
  // The counter moves on only when a row needs a number: ids of undefined, 7, undefined become 0,
  // 7, 1. The rows are changed in place.
  let next = 0;
  for (const row of rows) row.idData ||= next++;
  return rows;
}

/** Reads events of every type. Any kind of item but an animal is asked for as a device. */
@Injectable({ providedIn: 'root' })
export class EventRestService {
  private readonly road = inject(RoadService);
  private readonly events = inject(webApi.Events);
  private readonly items = inject(webApi.Items);

  /**
   * Only rows from the bridge are numbered; those of the web API pass through as they come.
   */
  get(type: EventType, kind: ItemTarget, ids: ItemIds, filter: EventRequestDto): Observable<AnyEventDto[]> {
    const request = requestFor(kind, ids, filter);
    if (!request) return of([]);
    const byAnimal = kind === 'animal';
    return this.road.call(
      (bridge) => bridge.event[byAnimal ? 'getByAnimal' : 'getByCollar'](type, request).pipe(map(numbered)),
      (): Observable<AnyEventDto[]> => this.events[type][byAnimal ? 'getDataByAnimals' : 'getData'](request),
    );
  }

  /** Every matching event in portions, as many as the road needs. */
  async *portions(
    type: EventType,
    kind: ItemTarget,
    ids: ItemIds,
    filter: EventRequestDto,
  ): AsyncGenerator<AnyEventDto[]> {
    const request = requestFor(kind, ids, filter);
    if (!request) return;
    const { desktop } = this.road;
    // Without a desktop the whole result comes as a single portion, which may be empty.
    if (!desktop) {
      yield await firstValueFrom(this.get(type, kind, ids, filter));
      return;
    }
    // Opening gives a handle that each later call for a portion must pass on. The first empty
    // portion ends the loop, so 500, 200 and 0 rows make two yields.
    const reading = await firstValueFrom(
      desktop.event[kind === 'animal' ? 'openByAnimal' : 'openByCollar'](type, request),
    );
    const next = () => firstValueFrom(desktop.event.nextPortion(reading));
    for (let rows = await next(); rows.length > 0;) {
      // The shell reads on while the page works.
      const following = next();
      // This promise may fail while the consumer is still busy with the yielded rows, before
      // anything awaits it. The empty handler keeps that from being reported as an unhandled
      // rejection, and the await below still throws the failure.
      following.catch(noop);
      yield rows;
      rows = await following;
    }
  }

  /**
   * Builds its request just as get does, so a count and a page with the same arguments speak of
   * the same events.
   */
  count(type: EventType, kind: ItemTarget, ids: ItemIds, filter: EventRequestDto): Observable<number> {
    const request = requestFor(kind, ids, filter);
    if (!request) return of(0);
    const byAnimal = kind === 'animal';
    return this.road.call(
      (bridge) => bridge.event[byAnimal ? 'countByAnimal' : 'countByCollar'](type, request),
      () => this.events[type][byAnimal ? 'getCountByAnimals' : 'getCount'](request),
    );
  }

  getByCollar(type: EventType, ids: ItemIds, request: EventRequestDto): Observable<AnyEventDto[]> {
    return this.get(type, 'collar', ids, request);
  }

  getByAnimal(type: EventType, ids: ItemIds, request: EventRequestDto): Observable<AnyEventDto[]> {
    return this.get(type, 'animal', ids, request);
  }

  countByCollar(type: EventType, ids: ItemIds, request: EventRequestDto): Observable<number> {
    return this.count(type, 'collar', ids, request);
  }

  countByAnimal(type: EventType, ids: ItemIds, request: EventRequestDto): Observable<number> {
    return this.count(type, 'animal', ids, request);
  }

  getDetails(kind: ItemTarget, id: number): Observable<EventDetailsDto> {
    return this.road.call(
      (bridge) => bridge.event.getEventDetails(kind, id),
      () => this.items[kind === 'animal' ? 'animal' : 'collar'].getEventDetails(id),
    );
  }
}

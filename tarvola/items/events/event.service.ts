/*
 * Pairs signals that hold parameters with loaded values for the last trap event, a page of events,
 * its total count and the details of one item. Each load function turns its parameters into a call
 * of EventRestService. A value declares what it holds when empty, and the two that describe a
 * single item are also cleared while a new one loads.
 */
import { inject, Injectable, signal } from '@angular/core';
import { map, of } from 'rxjs';
import type { EventType } from '#common/records/enumerations/event';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyEventDto, EventDetailsDto } from '#common/records/events/any-event';
import type { TrapEventDto } from '#common/records/events/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { LoadedValue } from '#web/core/requests/loaded-value';
import { EventRestService } from './event-rest.service';
import { withKnownRows } from './paging/known-rows';

/** An item that a page may not know yet. */
export interface ItemParams {
  itemType?: ItemTarget;
  id?: number;
}

export interface ItemsQuery {
  itemType: ItemTarget;
  ids: readonly number[];
  request: EventRequestDto;
  /** The `eventVersion` that the page shows: a new one makes it ask again. */
  version?: number;
}

export interface EventQuery extends ItemsQuery {
  type: EventType;
}

/** The events on screen. Pages set the parameters; all pages share the values, so the last to set them wins. */
@Injectable({ providedIn: 'root' })
export class EventService {
  private readonly transport = inject(EventRestService);

  readonly lastTrapEventParams = signal<{ trapId?: number } | undefined>(undefined);
  readonly lastTrapEvent = new LoadedValue<{ trapId?: number }, TrapEventDto | undefined>({
    params: this.lastTrapEventParams,
    // Asks for one record and takes the first row. Without a trap id the transport gives an empty
    // list, so the value becomes undefined.
    load: ({ trapId }) => this.transport.getByCollar('Trap', [trapId], { lastX: 1 }).pipe(map((rows) => rows[0])),
    empty: undefined,
    clearWhileLoading: true,
  });

  readonly eventPageParams = signal<EventQuery | undefined>(undefined);
  /**
   * The type is written out because load refers to eventPage itself, which TypeScript cannot infer
   * in a circle. New rows are matched against those still held, so unchanged ones keep their
   * identity.
   */
  readonly eventPage: LoadedValue<EventQuery, AnyEventDto[]> = new LoadedValue({
    params: this.eventPageParams,
    load: ({ type, itemType, ids, request }) =>
      this.transport.get(type, itemType, ids, request).pipe(map((rows) => withKnownRows(this.eventPage.value(), rows))),
    empty: [],
  });

  readonly eventCountParams = signal<EventQuery | undefined>(undefined);
  readonly eventCount = new LoadedValue<EventQuery, number>({
    params: this.eventCountParams,
    load: ({ type, itemType, ids, request }) => this.transport.count(type, itemType, ids, request),
    empty: 0,
  });

  readonly eventDetailsParams = signal<ItemParams | undefined>(undefined);
  readonly eventDetails = new LoadedValue<ItemParams, EventDetailsDto | undefined>({
    params: this.eventDetailsParams,
    // Both parts are needed: a missing type, or an id that is missing or 0, gives undefined
    // without a request.
    load: ({ itemType, id }) => (itemType && id ? this.transport.getDetails(itemType, id) : of(undefined)),
    empty: undefined,
    clearWhileLoading: true,
  });
}

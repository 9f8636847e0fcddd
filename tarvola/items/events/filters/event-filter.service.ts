/*
 * Puts together the list of filters that a table offers for a type of event. Apart from traps, a
 * type gets the base filters, then its own, then those that need a local database. All of them
 * write into the state that the caller passes in, so separate RequestFilters objects over one
 * state work on the same request.
 */
import { inject, Injectable } from '@angular/core';
import { EventType } from '#common/records/enumerations/event';
import { RoadService } from '#web/core/bridge/road.service';
import { type EventFilter, type FilterState, RequestFilters } from './request-filters';

@Injectable({ providedIn: 'root' })
export class EventFilterService {
  private readonly road = inject(RoadService);

  getFilters(type: EventType, state: FilterState): EventFilter[] {
    // Traps leave here, so they get neither the base filters nor the local ones.
    if (type === 'Trap') return this.getTrapBaseFilters(state);
    const filters = new RequestFilters(state);
    return [
      ...this.getBaseFilters(state),
      ...this.ownFilters(type, filters),
      ...(this.road.isLocal ? filters.local() : []),
    ];
  }

  getBaseFilters(state: FilterState): EventFilter[] {
    const filters = new RequestFilters(state);
    return [filters.time('Acq. Time', 'UTC'), filters.lastX(), filters.time('SCTS', 'SCTS'), filters.origin()];
  }

  getTrapBaseFilters(state: FilterState): EventFilter[] {
    const filters = new RequestFilters(state);
    return [filters.lastX(), filters.time('Acq. Time', 'SCTS')];
  }

  private ownFilters(type: EventType, filters: RequestFilters): EventFilter[] {
    const everyday = { 'No Contact': 'NO_CONTACT', Status: 'STATUS' } as const;
    // The options appear in the order of their keys, so the place of the spread matters: Expelled
    // comes before the everyday ones, Mortality after them.
    const byType: Partial<Record<EventType, EventFilter[]>> = {
      Mortality: [
        filters.anyOf('Mortality Type', 'statusSearch', {
          Mortality: 'MORTALITY',
          'Low Activity': 'LOW_ACTIVITY',
          Lateral: 'LATERAL',
        }),
      ],
      CollarLog: this.road.isLocal
        ? [filters.flag('Show System Log', (isOn) => ({ doHideSystemLogs: !isOn }), true)]
        : [],
      Separation: [filters.anyOf('Event', 'extendedMessageTypes', { ...everyday, Mortality: 'MORTALITY' })],
      VaginalImplant: [filters.anyOf('Event', 'extendedMessageTypes', { Expelled: 'EXPELLED', ...everyday })],
      VirtualFence: [filters.coordinates(), filters.fenceStatus()],
    };
    // Types without an entry have no filters of their own.
    return byType[type] ?? [];
  }
}

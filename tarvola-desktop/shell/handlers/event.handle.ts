/*
 * Registers the event channels, resolving the event type that a page sends to an entity class
 * before EventDao is asked. Gets and counts answer in one go. The open channels start a reading
 * instead, and nextPortion continues it.
 */
import type { AnyEventDto } from '#common/records/events/any-event';
import { ErrorEnum } from '#common/error.enum';
import { Check } from '#desktop/database/checks/check';
import { EventDao } from '#desktop/database/dao/event.dao';
import type { EventClass } from '#desktop/database/entities/events/event-kinds';
import { EventHelp } from '#desktop/database/help/event.help';
import { HandleHelp } from './handle.help';
import { Readings } from './readings';
import { withTarget } from './with-target';

function kindOf(eventType: string): EventClass {
  const kind = EventHelp.fromType(eventType);
  // Stops an event type without a class here, before it can reach a query.
  Check.do(kind, ErrorEnum.INVALID_INPUT);
  return kind;
}

export class EventHandle {
  static set(): void {
    for (const channel of ['getByCollar', 'getByAnimal', 'countByCollar', 'countByAnimal'] as const) {
      HandleHelp.do('event', channel, async (eventType, request) => EventDao[channel](kindOf(eventType), request));
    }
    // One instance serves both open channels and nextPortion, since a reading can be continued
    // only where it was started.
    const readings = new Readings<AnyEventDto>();
    for (const channel of ['openByCollar', 'openByAnimal'] as const) {
      HandleHelp.do('event', channel, (eventType, request) =>
        readings.start(EventDao[channel](kindOf(eventType), request)),
      );
    }
    HandleHelp.do('event', 'nextPortion', (reading) => readings.next(reading));
    HandleHelp.do('event', 'fileImport', (eventType, rows, portion) =>
      EventDao.fileImport(kindOf(eventType), rows, portion),
    );
    HandleHelp.do('event', 'getEventDetails', withTarget(EventDao.getEventDetails));
  }
}

import { EventType } from '../records/enumerations/event';
import type { SummarisedEventType } from '../records/events/any-event';

const IRREGULAR_TAGS: Partial<Record<EventType, string>> = {
  Trap: 'TrapEvents',
  Mortality: 'Mortalities',
  Proximity: 'Proximities',
  Activity: 'Activities',
  VirtualFence: 'VirtualFenceEvents',
};

export class EventHelpGeneric {
  /** Every event type but positions. */
  static base(): SummarisedEventType[] {
    return Object.values(EventType).filter((eventType) => eventType !== EventType.POSITION);
  }

  static all(): EventType[] {
    return [...EventHelpGeneric.base(), EventType.POSITION];
  }

  /** The name of the event type's group in the cloud's REST interface, whose packages differ on two of them. */
  static toOpenApiTag(target: EventType, isGPS = false, isLogEvents = false): string {
    if (target === EventType.POSITION && isGPS) {
      return 'GPSPositions';
    }
    if (target === EventType.COLLAR_LOG && isLogEvents) {
      return 'CollarLogEvents';
    }
    return IRREGULAR_TAGS[target] ?? `${target}s`;
  }
}

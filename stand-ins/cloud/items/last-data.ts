/*
 * Sums up the newest stored events of an animal, a collar or a trap. The animal summary joins the
 * latest reception over several event types with the last two valid fixes. The collar summary is
 * that same summary taken for one whole device, with the last position spread into flat fields,
 * while the trap summary reads trap events alone. The functions keep no state and query the event
 * store on every call.
 */
import { distance } from '@turf/distance';
import type { EventType, LastReceptionDataEventType } from '#common/records/enumerations/event';
import type { PositionDto } from '#common/records/events/position';
import type { AnimalLastDataDto, CollarLastDataDto, TrapLastDataDto } from '#common/records/items/last-data';
import { type EventSource, wholeDevice } from '../store/event-query';
import type { EventStore } from '../store/event-store';

/** So many of the newest positions are searched for the last two fixes. */
const RECENT_POSITIONS = 12;

const receivedTypes: [EventType, LastReceptionDataEventType][] = [
  ['Position', 'GPS_POSITION'],
  ['Mortality', 'MORTALITY'],
  ['MortalityImplant', 'MORTALITY_IMPLANT'],
  ['Proximity', 'PROXIMITY'],
  ['Separation', 'SEPARATION'],
  ['VaginalImplant', 'VAGINAL_IMPLANT'],
  ['VirtualFence', 'VIRTUAL_FENCE'],
];

function lastReception(events: EventStore, sources: EventSource[]): AnimalLastDataDto {
  const receptions = receivedTypes.flatMap(([type, lastReceptionDataEventType]) =>
    events.newest(type, sources).map(({ scts = '' }) => ({ lastReception: scts, lastReceptionDataEventType })),
  );
  // Text comparison puts the latest time first as long as the times share one format. Without
  // events the result is an empty object, so spreading it adds no fields.
  return receptions.sort((a, b) => b.lastReception.localeCompare(a.lastReception))[0] ?? {};
}

/**
 * Turf takes a point as longitude before latitude.
 */
const point = ({ longitude = 0, latitude = 0 }: PositionDto) => [longitude, latitude];

export function animalLastData(events: EventStore, sources: EventSource[]): AnimalLastDataDto {
  // The limit applies before the filter, so invalid fixes use up places: if eleven of the newest
  // twelve are invalid, there is a last position but no distance.
  const [last, previous] = events.newest('Position', sources, RECENT_POSITIONS).filter(({ isValid }) => isValid);
  return {
    ...lastReception(events, sources),
    positionCount: events.count('Position', sources),
    lastPosition: last,
    distanceLastPosition: previous && Math.round(distance(point(last), point(previous), { units: 'meters' })),
  };
}

export function collarLastData(events: EventStore, id: number): CollarLastDataDto {
  // The nested position is taken out here so that the answer carries only its flat fields.
  const { lastPosition, ...statistics } = animalLastData(events, [wholeDevice(id)]);
  return {
    ...statistics,
    lastPositionAcquisitionTime: lastPosition?.acquisitionTime,
    lastPositionLatitude: lastPosition?.latitude,
    lastPositionLongitude: lastPosition?.longitude,
    lastPositionMainVoltage: lastPosition?.mainVoltage,
    lastPositionBackupVoltage: lastPosition?.backupVoltage,
    lastPositionMortalityStatus: lastPosition?.mortalityStatus,
  };
}

export function trapLastData(events: EventStore, id: number): TrapLastDataDto {
  const sources = [wholeDevice(id)];
  const last = events.newest('Trap', sources).at(0);
  return {
    lastReception: last?.scts,
    lastReceptionDataEventType: last && 'TRAP_EVENT',
    lastEventTriggered: last?.triggered,
    trapEventCount: events.count('Trap', sources),
  };
}

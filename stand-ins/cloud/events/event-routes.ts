/*
 * Answers requests for events by device or by animal, as data, counts, map positions or a summary.
 * Each request is first turned into event sources, either a whole device or the span of a
 * deployment, and the event store is then queried with those. Access is checked while the sources
 * are built, before any event is read.
 */
import { EventHelpGeneric } from '#common/channel/event-help-generic';
import type { EventType } from '#common/records/enumerations/event';
import type { EventDetailsDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { deploymentsOf, requireItem, shareOf } from '../items/access';
import { refuse } from '../refusal';
import { type Call, ID, jsonText, type Route } from '../route';
import { duringDeployment, type EventSource, wholeDevice } from '../store/event-query';
import { eventKinds, senderOf } from './event-kinds';
import { uploadEvents } from './event-upload';

type OwnerKind = 'animal' | 'collar' | 'trap';

function sourcesOf(call: Call, kind: OwnerKind, id: number, deployedOnly = false): EventSource[] {
  requireItem(call, kind, id);
  // A trap is read as a whole even when deployedOnly is set. An animal sends nothing itself, so
  // its events come through its deployments.
  if (kind === 'trap' || (kind === 'collar' && !deployedOnly)) return [wholeDevice(id)];
  // The owner is set to the id asked for, because mapPositions later picks out the sources of each
  // item by it.
  return deploymentsOf(call.store, kind, id).map((deployment) => ({ ...duringDeployment(deployment), owner: id }));
}

function readRequest(call: Call, kind: OwnerKind) {
  const request = call.body<EventRequestDto>();
  const key = kind === 'animal' ? 'animalIds' : 'deviceIds';
  // Repeated ids are dropped, as each would otherwise add its sources again. An empty list is
  // accepted; just a missing one is refused.
  const ids = [...new Set(request[key] ?? refuse(400, `The request needs '${key}'.`))];
  return { request, ids, sources: ids.flatMap((id) => sourcesOf(call, kind, id, request.deployedOnly)) };
}

function data(call: Call, type: EventType, kind: OwnerKind): Response {
  const { request, sources } = readRequest(call, kind);
  // The store supplies events as JSON texts, so joining them with commas between brackets forms
  // the answer without parsing them. No events give '[]'.
  return jsonText(`[${call.store.events.texts(type, sources, request).join()}]`);
}

function count(call: Call, type: EventType, kind: OwnerKind): number {
  const { request, sources } = readRequest(call, kind);
  return call.store.events.count(type, sources, request);
}

function mapPositions(call: Call, kind: OwnerKind) {
  const { request, ids, sources } = readRequest(call, kind);
  const columns = request.columnKeywordsList ?? [];
  // An empty column list means every member is kept, not none.
  const narrow = (position: object) =>
    columns.length > 0
      ? Object.fromEntries(Object.entries(position).filter(([key]) => columns.includes(key)))
      : position;
  // Each id asked for gets an entry, even one without positions.
  return ids.map((id) => {
    const item = requireItem(call, kind, id);
    const own = sources.filter(({ owner }) => owner === id);
    // A color set on the user's own share takes precedence over that of the item.
    return {
      id,
      name: item.record.name,
      color: shareOf(item, call.email)?.colorRgbCode ?? item.record.colorRgbCode,
      positions: call.store.events.list('Position', own, request).map(narrow),
    };
  });
}

function details(call: Call, kind: OwnerKind): EventDetailsDto {
  const { events } = call.store;
  const sources = sourcesOf(call, kind, call.id);
  // The member names are derived from the type: 'Position' gives positionCount and lastPosition.
  // Without events the count stands beside an undefined last event.
  return Object.fromEntries(
    EventHelpGeneric.base().flatMap((type): [string, unknown][] => [
      [`${type[0].toLowerCase()}${type.slice(1)}Count`, events.count(type, sources)],
      [`last${type}`, events.newest(type, sources).at(0)],
    ]),
  );
}

/**
 * For each kind, the plain paths take the ids of the sending device, so trap events are asked by
 * trap and the others by collar, while the paths ending in by-animals take animal ids.
 */
export const eventRoutes: Route[] = [
  ...eventKinds.flatMap(({ type, pathWord }): Route[] => [
    ['POST', `/web/events/${pathWord}/get-data`, (call) => data(call, type, senderOf(type))],
    ['POST', `/web/events/${pathWord}/get-data-by-animals`, (call) => data(call, type, 'animal')],
    ['POST', `/web/events/${pathWord}/get-count`, (call) => count(call, type, senderOf(type))],
    ['POST', `/web/events/${pathWord}/get-count-by-animals`, (call) => count(call, type, 'animal')],
  ]),
  ['POST', '/web/events/gps/map/get-data', (call) => mapPositions(call, 'collar')],
  ['POST', '/web/events/gps/map/get-data-by-animals', (call) => mapPositions(call, 'animal')],
  ['GET', `/web/devices/collars/${ID}/event-details`, (call) => details(call, 'collar')],
  ['GET', `/web/animals/${ID}/event-details`, (call) => details(call, 'animal')],
  ['GET', '/wildlife/current-max-id', ({ store }) => store.events.maxId],
  ['POST', '/uploadCollector/customer-wildlife-event-upload', uploadEvents],
];

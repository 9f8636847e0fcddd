import type { EventRequestDto } from '#common/records/events/event-request';

/** A page unpacks about this many positions without a pause that shows. */
const positionsPerAnswer = 5000;
/** More round trips would cost a large herd more time than they save. */
const mostParts = 50;

/**
 * Divides a request for tracks by its items. A shell's answer is unpacked in one go, so a single one with all tracks
 * would hold the page up.
 */
export function mapRequestParts(request: EventRequestDto, idField: 'animalIds' | 'deviceIds'): EventRequestDto[] {
  const ids = request[idField] ?? [];
  const itemsThatFit = request.lastX ? Math.floor(positionsPerAnswer / request.lastX) : 1;
  const size = Math.max(1, itemsThatFit, Math.ceil(ids.length / mostParts));
  return Array.from({ length: Math.ceil(ids.length / size) }, (_, part) => ({
    ...request,
    [idField]: ids.slice(part * size, (part + 1) * size),
  }));
}

import type { ItemTarget } from '#common/records/enumerations/item';
import type { EventRequestDto } from '#common/records/events/event-request';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';

export type ItemIds = readonly (number | null | undefined)[] | null | undefined;

/** A plain copy of the request that asks for these items; nothing when there is no item to ask for. */
export function requestFor(kind: ItemTarget, ids: ItemIds, request: EventRequestDto): EventRequestDto | undefined {
  if (!ids?.some(Boolean)) return undefined;
  const plain: EventRequestDto = JSON.parse(JSON.stringify(request));
  return kind === 'animal'
    ? EventTypeHelper.setAnimalRequest(ids, plain)
    : EventTypeHelper.setDeviceRequest(ids, plain);
}

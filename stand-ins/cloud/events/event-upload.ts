import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import { requireItem } from '../items/access';
import { refuse } from '../refusal';
import type { Call } from '../route';
import { eventKinds, senderOf } from './event-kinds';

function toStored(type: EventType, { isSynced, downloadTs, insertTs, ...event }: AnyEventDto): AnyEventDto {
  const times = [event.acquisitionTime ?? event.scts ?? '', event.scts ?? event.acquisitionTime ?? ''];
  if (times.some((time) => Number.isNaN(Date.parse(time))))
    refuse(400, `An event of device ${event.idDevice} has no valid time.`);
  const isValid =
    type === 'Position' ? (event.isValid ?? (event.latitude != null && event.longitude != null)) : undefined;
  return { ...event, isValid, dataUploadSource: 'HTTP_UPLOAD' };
}

/** Takes all events of the request or none. Collar logs do not count towards a collar's allowance. */
export function uploadEvents(call: Call): void {
  const lists = call.body<Record<string, AnyEventDto[] | undefined>>();
  const unknownKey = Object.keys(lists).find((key) => !eventKinds.some(({ uploadKey }) => uploadKey === key));
  if (unknownKey) refuse(400, `There is no event list '${unknownKey}'.`);

  const batches = eventKinds.flatMap(({ type, uploadKey }) =>
    [...Map.groupBy(lists[uploadKey] ?? [], ({ idDevice }) => idDevice)].map(([id, events]) => {
      const { record } = requireItem(call, senderOf(type), id, 'DATA_MANAGER');
      const allowance = type === 'CollarLog' ? undefined : record.availableEventUploadCount;
      if (events.length > (allowance ?? Infinity)) refuse(400, `Upload refused: too many events for collar ${id}.`);
      return { type, record, events: events.map((event) => toStored(type, event)) };
    }),
  );
  for (const { type, record, events } of batches) {
    const added = call.store.events.add(type, events);
    if (type !== 'CollarLog' && record.availableEventUploadCount) record.availableEventUploadCount -= added;
  }
}

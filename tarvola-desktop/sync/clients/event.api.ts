/*
 * Reads, counts and uploads events. The event type selects an entry of EVENT_WORDS, which gives
 * the path for a read and the key for an upload.
 */
import type { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { EVENT_WORDS } from '#desktop/database/entities/events/event-kinds';
import { send, sendForList, sendForText } from '../rest/send';

/**
 * The operation is fixed here, the event type and the request follow with the call. Lists pass
 * their own sendFor, while counts use the plain send.
 */
const read =
  <Result>(operation: string, sendFor = send<Result>) =>
  (target: EventType, request: EventRequestDto) =>
    sendFor('post', `/web/events/${EVENT_WORDS[target].path}/${operation}`, {
      body: request,
      abort: false,
      isRead: true,
    });

/** Reads and uploads can carry large pages, so they run without the time limit. */
export const EventApi = {
  getByCollar: read('get-data', sendForList<AnyEventDto>),
  getByAnimal: read('get-data-by-animals', sendForList<AnyEventDto>),
  countByCollar: read<number>('get-count'),
  countByAnimal: read<number>('get-count-by-animals'),
  maxId: () => send<number>('get', '/wildlife/current-max-id'),
  // The address is the same for all event types, so the key around the list is what tells the
  // cloud the type.
  upload: (target: EventType, events: AnyEventDto[]) =>
    sendForText('post', '/uploadCollector/customer-wildlife-event-upload', {
      body: { [EVENT_WORDS[target].uploadKey]: events },
      abort: false,
    }),
};

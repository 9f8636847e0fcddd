/*
 * Describes how events and map positions are fetched, counted and imported. Requests by collar and
 * by animal have the same shape and differ only in the entry called. To go through a large
 * selection, a caller opens a reading, keeps its number and passes that to `nextPortion` until no
 * events come back.
 */
import type { EventType } from '../../records/enumerations/event';
import type { ItemTarget } from '../../records/enumerations/item';
import type { AnyEventDto, EventDetailsDto } from '../../records/events/any-event';
import type { EventRequestDto } from '../../records/events/event-request';
import type { ImportPortion } from '../../records/events/import-portion';
import type { MapPositionsDto } from '../../records/events/position';
import type { SuccessResult } from '../../records/result';
import { type } from '../placeholder';

/**
 * `Result` is the only thing that varies: a list of events, a count, or the number of a reading.
 * Counts and reading numbers are both plain `number`s, so the compiler does not catch a mix-up.
 */
type EventQuery<Result> = (eventType: EventType, request: EventRequestDto) => Result;

export const sharedEvent = () => ({
  getByCollar: type<EventQuery<AnyEventDto[]>>(),
  getByAnimal: type<EventQuery<AnyEventDto[]>>(),
  countByCollar: type<EventQuery<number>>(),
  countByAnimal: type<EventQuery<number>>(),
  fileImport: type<(eventType: EventType, rows: AnyEventDto[], portion?: ImportPortion) => SuccessResult>(),
});

/**
 * The spread comes first, so an entry added below under a shared name would replace the shared
 * one.
 */
export const event = () => ({
  ...sharedEvent(),
  /** Starts to read every event that the request selects, whatever its page, and answers the reading's number. */
  openByCollar: type<EventQuery<number>>(),
  openByAnimal: type<EventQuery<number>>(),
  /** The next events of a reading; none after the last. */
  nextPortion: type<(reading: number) => AnyEventDto[]>(),
  getEventDetails: type<(target: ItemTarget, itemId: number) => EventDetailsDto>(),
});

/**
 * Takes no event type, unlike an `EventQuery`.
 */
export const mapPosition = () => ({
  getByCollar: type<(request: EventRequestDto) => MapPositionsDto[]>(),
  getByAnimal: type<(request: EventRequestDto) => MapPositionsDto[]>(),
});

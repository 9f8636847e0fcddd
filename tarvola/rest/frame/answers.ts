import { type ListName, listIn, madeOf, withLists } from '#common/records/answers';

/** What an operation asks the service to answer with. */
export interface Answer<Result = unknown> {
  readonly accept: readonly string[];
  /** A file stays raw bytes even when the caller overrides the Accept header. */
  readonly isFile?: boolean;
  /** Completes what the service may leave out of its answer. */
  read?(body: Result, sent: unknown): Result;
  /** Never set: it only carries the answer's type. */
  readonly result?: Result;
}

export function json<Result = unknown>(): Answer<NoInfer<Result>> {
  return { accept: ['application/json'] };
}

/** A record with the lists of these names, also when they are empty. */
export function one<Result = unknown>(...names: ListName<NoInfer<Result>>[]): Answer<NoInfer<Result>> {
  return { ...json<Result>(), read: (body) => withLists(body, names) };
}

/** `names` are those of the lists in each of the records. */
export function list<One = unknown>(...names: ListName<NoInfer<One>>[]): Answer<NoInfer<One>[]> {
  return { ...json<One[]>(), read: (body) => listIn(body, names) };
}

/** The record that the service has made of the one that was sent. */
export function made<Result extends object>(): Answer<NoInfer<Result>> {
  return { ...json<Result>(), read: (body, sent) => madeOf(Object(sent), body) };
}

/** No Accept header is sent; whatever comes back is read as JSON. */
export const noAccept: Answer = { accept: [] };

export function text(mediaType: `text/${string}`): Answer<string> {
  return { accept: [mediaType] };
}

export function bytes(mediaType: string): Answer<Blob> {
  return { accept: [mediaType] };
}

export function file(mediaType = 'application/octet-stream'): Answer<Blob> {
  return { accept: [mediaType], isFile: true };
}

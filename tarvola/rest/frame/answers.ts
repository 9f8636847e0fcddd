/** What an operation asks the service to answer with. */
export interface Answer<Result = unknown> {
  readonly accept: readonly string[];
  /** A file stays raw bytes even when the caller overrides the Accept header. */
  readonly isFile?: boolean;
  /** Never set: it only carries the answer's type. */
  readonly result?: Result;
}

export function json<Result = unknown>(): Answer<NoInfer<Result>> {
  return { accept: ['application/json'] };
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

import type { ActionEnum } from '#desktop/support/enums/action.enum';
import type { MethodEnum } from '#desktop/support/enums/method.enum';
import type { EndReason } from './ending';

export interface ApiFile {
  filename: string;
  content: Uint8Array;
  contentType: string;
}

export interface ApiRequestFlags {
  /** "stream" is the whole body as bytes; "undefined" is JSON that may be missing. */
  responseType: 'json' | 'text' | 'stream' | 'undefined';
  /** Renews an expiring token first. */
  checkToken: boolean;
  /** Gives up after the time limit. */
  abort: boolean;
  /** Sends once more after a failure that looks passing. */
  retry: boolean;
  /** Ends when the user cancels. */
  cancel: boolean;
  /** A failure's message is the whole answer instead of its `message` field. */
  errorText: boolean;
  /** Keeps a failure out of the request log. */
  hideError: boolean;
  /** Goes to the authentication host. */
  auth: boolean;
  /** A POST that changes nothing in the cloud, so that it may arrive any number of times. */
  isRead: boolean;
}

export interface ApiRequest extends Partial<ApiRequestFlags> {
  /** Path and query below the base address, already encoded. */
  path: string;
  /** Failure texts name this word, not the HTTP method that it stands for. */
  method: MethodEnum | ActionEnum;
  /** A text is sent as it is, anything else as JSON. */
  body?: unknown;
  /** Sent as a multipart form when there is no body. */
  files?: ApiFile[];
  /** Looks for what the cloud has made of the first attempt, when its answer was lost. The second would make it again. */
  findMade?: () => Promise<unknown>;
}

export type CompleteApiRequest = ApiRequest & ApiRequestFlags;

/** An answer as both roads deliver it: fully received, with readers that fail when the body is not of their form. */
export interface ApiResponse {
  ok: boolean;
  status: number;
  statusText: string;
  json(): unknown;
  text(): string;
  buffer(): Buffer;
}

/** What stands in for an answer that did not come. */
export type FailureMarker = EndReason | 'abort' | 'reject' | 'invalid json' | 'no response';

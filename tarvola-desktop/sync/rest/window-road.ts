/*
 * Turns a transfer into a message for the hidden window and its reply into an ApiResponse. File
 * contents go as base64 text, and a reply without a boolean `ok` counts as no response.
 */
import { ErrorEnum } from '#common/error.enum';
import type { FetchWindow } from '#desktop/support/provider';
import type { ApiResponse, CompleteApiRequest, FailureMarker } from './api-request';
import type { Transfer } from './api.help';

/**
 * Shares the memory instead of copying it. Offset and length matter, as the bytes may be a part of
 * a larger buffer.
 */
const asBuffer = (bytes: Uint8Array) => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength);

/**
 * Only undefined counts as unread, so null or an empty text is a valid body.
 */
function stored<Value>(value: Value | undefined, readFailure: unknown): Value {
  if (value === undefined) throw readFailure;
  return value;
}

/** Sends through the hidden window, whose network stack knows the system's proxies and certificates. */
export async function sendThroughWindow(
  window: FetchWindow,
  { url, method, headers, body, files }: Transfer,
  { responseType, errorText, singleUse }: CompleteApiRequest & { singleUse: boolean },
  signal: AbortSignal,
): Promise<ApiResponse | FailureMarker> {
  const message = {
    url,
    init: { method, headers, body },
    responseType: responseType === 'undefined' ? 'json' : responseType,
    files: files?.map((file) => ({ ...file, content: asBuffer(file.content).toString('base64') })),
    errorText,
    singleUse,
  };
  const reply = await window.fetch(message, signal);
  if (typeof reply?.ok !== 'boolean') return ErrorEnum.NO_RESPONSE;
  return {
    ok: reply.ok,
    status: reply.status,
    statusText: reply.statusText,
    // A body that could not be read throws here, when asked for, so the status stays readable.
    json: () => stored(reply.jsonBody, reply.jsonError),
    text: () => stored(reply.textBody, reply.textError),
    buffer: () => asBuffer(stored(reply.bufferBody, reply.bufferError)),
  };
}

/*
 * Carries out one HTTP request with the browser's fetch and returns status and body as plain data.
 * The request is first turned into fetch options, with files packed as a form, and then one reader
 * is chosen for the body. A body that cannot be read comes back as an error field beside the
 * status, whereas a failed or aborted connection rejects.
 */
import type { FetchEndpointRequest, FetchEndpointResult } from '#common/channel/fetch-endpoint';
import { onSingleUseConnection } from '#desktop/platform/page/single-use-connection';

type Body = Omit<FetchEndpointResult, 'ok' | 'status' | 'statusText'>;

function requestOptions({ init, files, singleUse }: FetchEndpointRequest): RequestInit {
  const options = singleUse ? onSingleUseConnection(init) : init;
  if (!files?.length) return options;
  const form = new FormData();
  for (const { filename, contentType, content } of files) {
    // The content arrives as base64. Decoding gives one character per byte, so 'AQI=' becomes the
    // bytes 1 and 2.
    const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
    form.append('files', new Blob([bytes], { type: contentType }), filename);
  }
  const headers = new Headers(options.headers);
  // The network stack writes this header itself, with the boundary of the parts.
  headers.delete('Content-Type');
  return { ...options, headers, body: form };
}

async function readBody(response: Response, { responseType, errorText }: FetchEndpointRequest): Promise<Body> {
  // A failed answer is read as JSON unless errorText is set, whatever responseType says. A 404 to
  // a binary request thus still yields its JSON error.
  if (response.ok ? responseType === 'json' : !errorText) {
    return response.json().then(
      (jsonBody: unknown) => ({ jsonBody }),
      (jsonError: unknown) => ({ jsonError }),
    );
  }
  if (responseType === 'text' || errorText) {
    return response.text().then(
      (textBody) => ({ textBody }),
      (textError: unknown) => ({ textError }),
    );
  }
  return response.arrayBuffer().then(
    (buffer) => ({ bufferBody: new Uint8Array(buffer) }),
    (bufferError: unknown) => ({ bufferError }),
  );
}

export const fetchEndpoint = {
  async fetch(request: FetchEndpointRequest, signal?: AbortSignal): Promise<FetchEndpointResult> {
    // The browser's cache would hand one user's answers to the next.
    const response = await fetch(request.url, { ...requestOptions(request), signal, cache: 'no-store' });
    const { ok, status, statusText } = response;
    return { ok, status, statusText, ...(await readBody(response, request)) };
  },
};

import type { Dispatcher, FormData } from 'undici';
import type { ApiFile, ApiResponse } from './api-request';
import type { Transfer } from './api.help';
import { httpClient } from './http-client';
import type { Race } from './race';

export interface Proxy {
  host: string;
  port: number;
}

/** Time limits are the request's business: an event read may rightly take longer than the client's own five minutes. */
const withoutTimeLimits = { headersTimeout: 0, bodyTimeout: 0 };
let plainAgent: Dispatcher | undefined;

export function createProxyAgent({ host, port }: Proxy): Dispatcher {
  const { ProxyAgent } = httpClient();
  return new ProxyAgent({ uri: `http://${host}:${port}`, ...withoutTimeLimits });
}

function toForm(files: ApiFile[]): FormData {
  const form = new (httpClient().FormData)();
  for (const { filename, content, contentType } of files) {
    form.append('files', new Blob([new Uint8Array(content)], { type: contentType }), filename);
  }
  return form;
}

/** Receives the whole body. A break in it surfaces only when the body is asked for, since the status may suffice. */
async function receive(body: AsyncIterable<Uint8Array> | null, race: Race): Promise<() => Buffer> {
  const chunks: Uint8Array[] = [];
  try {
    for await (const chunk of body ?? []) {
      race.keepAlive();
      chunks.push(chunk);
    }
    const bytes = Buffer.concat(chunks);
    chunks.length = 0;
    return () => bytes;
  } catch (failure) {
    return () => {
      throw failure;
    };
  }
}

/** Sends from the shell's own process. The time limit starts anew with the head and with each piece of the body. */
export async function sendDirectly(transfer: Transfer, race: Race, proxyAgent?: Dispatcher): Promise<ApiResponse> {
  const { url, method, headers, body, files } = transfer;
  const { Agent, fetch } = httpClient();
  plainAgent ??= new Agent(withoutTimeLimits);
  const {
    ok,
    status,
    statusText,
    body: stream,
  } = await fetch(url, {
    method,
    headers,
    body: files ? toForm(files) : body,
    signal: race.signal,
    dispatcher: proxyAgent ?? plainAgent,
  }).catch((failure: unknown) => {
    // The client says only "fetch failed"; the reason worth logging lies below that.
    throw failure instanceof Error && failure.cause ? failure.cause : failure;
  });
  race.keepAlive();
  const buffer = await receive(stream, race);
  const text = () => new TextDecoder().decode(buffer());
  return { ok, status, statusText, buffer, text, json: () => JSON.parse(text()) };
}

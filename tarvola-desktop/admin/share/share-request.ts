/*
 * Sends requests to the share server and turns failed answers into rejections. `shareJson` builds
 * on `shareFetch`, which puts the base address before each path. That address is settled once and
 * shared through `resolvedBaseUrl`, so the first request may have to wait for a ping.
 * `nameSegment` prepares a file name for use in such a path.
 */
import { fetch, type Response } from 'undici';
import { ErrorEnum } from '#common/error.enum';
import { Check } from '#desktop/database/checks/check';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { adminSettings } from '../admin-settings';

export interface ShareRequest {
  /** Sent as JSON. */
  body?: object;
  stream?: AsyncIterable<Uint8Array>;
  headers?: Record<string, string>;
  method?: string;
  signal?: AbortSignal;
}

const pingTimeoutMs = 500;
let resolvedBaseUrl: Promise<string> | undefined;

async function getBaseUrl(): Promise<string> {
  const { production, staging, development } = adminSettings.shareServer;
  if (Lib.appType === 'prod') return `${production}/`;
  // No connection, no answer within the time limit and an error status are treated alike: each
  // leads to the staging address.
  const ping = await fetch(`${development}/ping`, { signal: AbortSignal.timeout(pingTimeoutMs) }).catch(
    () => undefined,
  );
  const address = ping?.ok ? development : staging;
  LogUtil.do(`[AdminShare] using ${address}`);
  return `${address}/`;
}

/**
 * The promise is kept rather than its result, so requests that start while the ping is still
 * running share it.
 */
export const baseUrl = (): Promise<string> => (resolvedBaseUrl ??= getBaseUrl());

/** A file name as one segment of a path. Names also come from the server's own list, and must not lead elsewhere. */
export function nameSegment(name: string): string {
  Check.do(FileUtil.isPlainName(name), ErrorEnum.INVALID_INPUT);
  return encodeURIComponent(name);
}

/** The share server is asked directly: without a token, a retry, a time limit or a proxy. */
export async function shareFetch(path: string, request: ShareRequest = {}): Promise<Response> {
  const { signal } = request;
  const body = request.body ? JSON.stringify(request.body) : request.stream;
  const headers = request.headers ?? (request.body && { 'Content-Type': 'application/json' });
  const method = request.method ?? (body ? 'POST' : 'GET');
  // undici requires `duplex` when the body is a stream. Once the signal is aborted, a failure
  // counts as cancelled whatever its cause.
  const response = await fetch(`${await baseUrl()}${path}`, { method, headers, body, signal, duplex: 'half' }).catch(
    (failure: unknown) => Promise.reject(signal?.aborted ? ErrorEnum.CANCEL : failure),
  );
  if (response.ok) return response;
  const text = await response.text().catch(() => '');
  const message = `Admin Share ${path} error! status: ${response.status}${text && ` - ${text}`}`;
  LogUtil.do(message);
  throw message;
}

export async function shareJson<Answer>(path: string, request?: ShareRequest): Promise<Answer> {
  const response = await shareFetch(path, request);
  // An empty answer and a JSON `null` both become undefined, while 0 and false are kept.
  return JSON.parse((await response.text()) || 'null') ?? undefined;
}

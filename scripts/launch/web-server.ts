/*
 * Serves a finished build over loopback HTTP. The page settings are answered from memory rather
 * than from the folder, so one build can work with different servers.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { pageSettingsPath, sendPageSettings } from '#desktop/platform/server/page-settings';
import { findFile, findRoute, sendFile } from '#desktop/platform/server/static-files';
import { type WebConfiguration, webFolder } from '../build/paths';
import { listenOnFreePort } from './free-port';

async function respond(
  request: IncomingMessage,
  response: ServerResponse,
  folder: string,
  settings: object,
): Promise<void> {
  // The base only makes the relative request address parseable; taking the path drops any query.
  const path = new URL(request.url ?? '/', 'http://localhost').pathname;
  if (path === pageSettingsPath) return sendPageSettings(response, settings);
  await sendFile(response, (await findFile(folder, path)) ?? (await findRoute(folder, 'index.html', path, request)));
}

/** Serves a build of the pages on loopback, with the settings that name its servers. */
export async function serveWeb(
  settings: object,
  build: WebConfiguration = 'browser',
): Promise<{ address: string; server: Server }> {
  // A failed request loses its own connection, while the server keeps running. Closing the server
  // is left to the caller.
  const server = createServer((request, response) =>
    respond(request, response, webFolder(build), settings).catch(() => response.destroy()),
  );
  return { address: `http://127.0.0.1:${await listenOnFreePort(server)}/`, server };
}

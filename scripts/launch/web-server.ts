import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { findFile, findRoute, sendFile } from '#desktop/platform/server/static-files';
import { webFolder } from '../build/paths';
import { listenOnFreePort } from './free-port';

async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const folder = webFolder('browser');
  const path = new URL(request.url ?? '/', 'http://localhost').pathname;
  await sendFile(response, (await findFile(folder, path)) ?? (await findRoute(folder, 'index.html', path, request)));
}

/** Serves the browser build on loopback. */
export async function serveWeb(): Promise<{ address: string; server: Server }> {
  const server = createServer((request, response) => respond(request, response).catch(() => response.destroy()));
  return { address: `http://127.0.0.1:${await listenOnFreePort(server)}/`, server };
}

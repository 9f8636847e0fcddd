import { once } from 'node:events';
import { createServer, type Server } from 'node:net';

/** Has a server listen on a free loopback port, and answers that port. */
export async function listenOnFreePort(server: Server): Promise<number> {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const address = server.address();
  if (!address || typeof address === 'string') throw new Error('No free port was found.');
  return address.port;
}

/** A port for another process to listen on. */
export async function freePort(): Promise<number> {
  const server = createServer();
  const port = await listenOnFreePort(server);
  await once(server.close(), 'close');
  return port;
}

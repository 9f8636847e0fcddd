/*
 * Reports a failure as a single UDP datagram, which nobody acknowledges: completion says nothing
 * about arrival.
 */
import { createSocket } from 'node:dgram';
import { hostname } from 'node:os';
import type { LogConfig } from '../config/config';

/** Sends one GELF datagram. Completes once it has left, and never fails. */
export function sendCrashReport({ host, port }: LogConfig['grayLog'], message: string): Promise<void> {
  const text = message.slice(0, 4000);
  const report = {
    version: '1.1',
    timestamp: Date.now() / 1000,
    host: hostname(),
    facility: 'Node.js',
    level: 3,
    short_message: text.slice(0, 250),
    full_message: text,
  };
  // An unreferenced socket does not keep the process alive.
  const socket = createSocket('udp4').unref();
  return new Promise<void>((resolve) => {
    // Without a listener, an 'error' event would surface as an uncaught exception.
    socket.on('error', () => resolve());
    socket.send(JSON.stringify(report), port, host, () => resolve());
  })
    .finally(() => socket.close())
    .catch(() => undefined);
}

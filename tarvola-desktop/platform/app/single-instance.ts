import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rm } from 'node:fs/promises';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';

/** Named pipes and abstract sockets vanish with their process; only macOS needs a file, which can be left behind. */
function lockAddress(folder: string): string {
  const name = `tarvola-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  return process.platform === 'linux' ? `\0${name}` : join(tmpdir(), name);
}

/** Answers whether a living process has shown itself. One that is ending gives no answer, and is waited for. */
export async function showHolder(folder: string): Promise<boolean> {
  return (await text(connect(lockAddress(folder))).catch(() => '')) !== '';
}

/** Answers the lock, or nothing when the process that holds it has shown itself. There, `show` answers whether it has. */
export async function takeLock(folder: string, show: () => boolean): Promise<Server | undefined> {
  const address = lockAddress(folder);
  for (;;) {
    if (await showHolder(folder)) return undefined;
    if (process.platform === 'darwin') await rm(address, { force: true });

    const lock = createServer((socket) => {
      socket.on('error', () => undefined).unref();
      if (show()) socket.end('shown');
    });
    try {
      await once(lock.listen(address), 'listening');
      return lock.unref();
    } catch (error) {
      // Two launches at the same moment: the other one was quicker.
      if (!(error instanceof Error && 'code' in error && error.code === 'EADDRINUSE')) throw error;
    }
  }
}

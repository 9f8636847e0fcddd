import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { rm } from 'node:fs/promises';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Named pipes and abstract sockets vanish with their process; only macOS needs a file, which can be left behind. */
function lockAddress(folder: string): string {
  const name = `tarvola-${createHash('sha256').update(folder).digest('hex').slice(0, 24)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  return process.platform === 'linux' ? `\0${name}` : join(tmpdir(), name);
}

async function tellHolder(address: string): Promise<boolean> {
  const socket = connect(address);
  try {
    await once(socket, 'connect');
    return true;
  } catch {
    return false;
  } finally {
    socket.destroy();
  }
}

/** Answers the lock, or nothing when a living process holds it; that process's `onSecondInstance` runs then. */
export async function takeLock(folder: string, onSecondInstance: () => void): Promise<Server | undefined> {
  const address = lockAddress(folder);
  if (await tellHolder(address)) return undefined;
  if (process.platform === 'darwin') await rm(address, { force: true });

  const lock = createServer((socket) => {
    socket.destroy();
    onSecondInstance();
  });
  try {
    await once(lock.listen(address), 'listening');
    return lock.unref();
  } catch (error) {
    // Two launches at the same moment: the other one was quicker.
    if (await tellHolder(address)) return undefined;
    throw error;
  }
}

/*
 * Replaces the writing functions of `node:fs` with spies that draw on one shared allowance until
 * it is used up. The spies are removed by the returned function or, at the latest, when the test
 * finishes.
 */
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { onTestFinished, vi } from 'vitest';

/**
 * Lets files take `room` more bytes. The write that passes the limit stores what fits and fails, as on a full disk.
 * Answers the function that makes room again.
 */
export function fillDisk(room: number): () => void {
  // Taken before the spies are set, as `write` would otherwise call itself.
  const { writeFileSync } = fs;
  const { open } = fs.promises;

  function write(path: unknown, content: unknown, flag: 'w' | 'a'): void {
    const bytes = content instanceof Uint8Array ? content : Buffer.from(String(content));
    const isLog = String(path).endsWith('.log.txt');
    // Log files are written whole and use up no room. With room for 10, a write of 6 leaves 4; a
    // second one of 6 stores 4 bytes and fails. `Math.max` matters after that, since a negative
    // end would count from the back.
    writeFileSync(String(path), isLog ? bytes : bytes.subarray(0, Math.max(0, room)), { flag });
    if (isLog || (room -= bytes.length) >= 0) return;
    throw Object.assign(new Error('ENOSPC: no space left on device, write'), { code: 'ENOSPC' });
  }

  const spies = [
    vi.spyOn(fs, 'writeFileSync').mockImplementation((path, content) => write(path, content, 'w')),
    vi.spyOn(fs, 'appendFileSync').mockImplementation((path, content) => write(path, content, 'a')),
    vi.spyOn(fs.promises, 'writeFile').mockImplementation(async (path, content) => write(path, content, 'w')),
    vi.spyOn(fs.promises, 'appendFile').mockImplementation(async (path, content) => write(path, content, 'a')),
    vi.spyOn(fs.promises, 'copyFile').mockImplementation(async (from, to) => write(to, fs.readFileSync(from), 'w')),
    vi
      .spyOn(fs.promises, 'open')
      .mockImplementation(async (path, flags) =>
        Object.assign(await open(path, flags), { appendFile: async (content: unknown) => write(path, content, 'a') }),
      ),
  ];
  // Carries the spies over to named imports of `node:fs`, which would otherwise keep the real
  // functions.
  syncBuiltinESMExports();

  function makeRoom(): void {
    spies.forEach((spy) => spy.mockRestore());
    syncBuiltinESMExports();
  }
  onTestFinished(makeRoom);
  return makeRoom;
}

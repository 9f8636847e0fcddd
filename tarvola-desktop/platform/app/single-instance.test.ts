/*
 * Checks `takeLock` with two launches on one folder, where the callback's answer decides whether
 * the second gives up or waits for the lock.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { takeLock } from './single-instance';

const newFolder = () => mkdtempSync(join(tmpdir(), 'tarvola-lock-'));

test('a second launch brings the first to the front, and gets no lock', async () => {
  const folder = newFolder();
  const show = vi.fn(() => true);
  const lock = await takeLock(folder, show);
  expect(await takeLock(folder, () => true)).toBeUndefined();
  expect(show).toHaveBeenCalledOnce();
  lock?.close();
});

test('a launch that meets a process which is ending takes its place', async () => {
  const folder = newFolder();
  const callers: (() => void)[] = [];
  const ending = await takeLock(folder, () => false);
  // Keeps the waiting launch's connection in hand, so the test decides when it breaks.
  ending?.on('connection', (socket) => callers.push(() => socket.destroy()));
  const next = takeLock(folder, () => true);
  await expect.poll(() => callers).toHaveLength(1);
  // Closing comes before the connection is cut, so that the waiting launch no longer finds the old
  // server listening.
  ending?.close();
  callers[0]();
  expect(await next).toBeDefined();
  (await next)?.close();
});

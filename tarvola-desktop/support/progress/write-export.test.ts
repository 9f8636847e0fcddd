/*
 * Checks that an unfinished export is removed by the exit listener, without ending the test
 * process.
 */
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeExport } from './write-export';

test('a file that is still being written when the process ends goes with it', () => {
  const path = join(mkdtempSync(join(tmpdir(), 'export-')), 'half.csv');
  const others = process.listeners('exit');
  // Never settles, so the listener stays registered. The file exists right after the call, as
  // nothing is awaited before it is written.
  void writeExport(path, async () => {
    writeFileSync(path, 'half');
    await new Promise(() => undefined);
  });
  expect(existsSync(path)).toBe(true);
  const [onExit] = process.listeners('exit').filter((listener) => !others.includes(listener));
  onExit(0);
  expect(existsSync(path)).toBe(false);
});

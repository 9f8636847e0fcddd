/*
 * Checks the order of choice among browsers on the path, with a temporary folder as the whole
 * path.
 */
import { mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { findBrowser } from './find-browser';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tarvola-browsers-'));
  vi.stubEnv('PATH', folder);
  vi.stubEnv('TARVOLA_BROWSER', '');
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

test.runIf(process.platform === 'linux')('a snap is taken only when there is no other browser', () => {
  writeFileSync(join(folder, 'snap'), '');
  // The link resolves to a file named `snap`, and the script below mentions `/snap/bin/`, so both
  // count as snaps and the first one listed wins.
  symlinkSync('snap', join(folder, 'chromium'));
  writeFileSync(join(folder, 'chromium-browser'), 'exec /snap/bin/chromium "$@"');
  expect(findBrowser()).toBe(join(folder, 'chromium'));
  writeFileSync(join(folder, 'google-chrome'), '');
  expect(findBrowser()).toBe(join(folder, 'google-chrome'));
});

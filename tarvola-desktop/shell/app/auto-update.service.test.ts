import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Platform } from '#desktop/platform/platform';
import { useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { FeedUpdates } from '#desktop/platform/updates/feed-updates';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { AutoUpdateService } from './auto-update.service';

const cloud = await useStandIns('empty');
const home = useTestHome();
const windows = useFakeWindows();
/**
 * Newer than 2.9.0 only when the parts are compared as numbers, since as plain text '2.10.0' sorts
 * before '2.9.0'.
 */
const newer = { version: '2.10.0', installer: 'echo' };

beforeEach(() => {
  vi.stubEnv('TARVOLA_UPDATE_URL', `${cloud.url}/updates/latest.json`);
  // Made anew for each test because `do` adds its listeners on every call. The mocked `quit` keeps
  // an installation from ending the test process.
  Platform.updates = new FeedUpdates({ userDataFolder: home.folder, quit: vi.fn() });
});
afterEach(() => void vi.unstubAllEnvs());

// `shown` is 1 once a download has begun. An empty checksum already fails in `parseRelease`,
// whereas the one of 64 digits has the right form and is found wrong only after the download.
test.each([
  { feed: 'nothing', shown: 0 },
  { feed: 'an older version', update: { ...newer, version: '2.8.99' }, shown: 0 },
  { feed: 'the installed version', update: { ...newer, version: '2.9.0' }, shown: 0 },
  { feed: 'no checksum', update: { ...newer, sha256: '' }, shown: 0 },
  { feed: 'a failure', update: newer, fault: { path: 'latest', status: 500 }, shown: 0 },
  { feed: 'a broken download', update: newer, fault: { path: 'installer', cut: true }, shown: 1 },
  { feed: 'a download that was tampered with', update: { ...newer, sha256: '0'.repeat(64) }, shown: 1 },
])('a feed with $feed starts the installed version', async ({ update, fault, shown }) => {
  if (update) cloud.control.publishUpdate(update);
  if (fault) cloud.control.addFault(fault);
  await AutoUpdateService.do('2.9.0', 'secret');
  // The exact list also rules out a second start or a quit.
  await expect.poll(() => home.provider.appCalls).toEqual(['start']);
  expect([windows.length, ProgressWindowService.isOpen()]).toEqual([shown, false]);
  expect(existsSync(join(home.folder, 'update', 'installer'))).toBe(false);
  expect(cloud.control.requests('latest')).toMatchObject([{ headers: { authorization: 'Bearer secret' } }]);
});

test('a feed without HTTPS is not asked', async () => {
  // Changed after `FeedUpdates` was made, so the address has to be read when the check runs.
  vi.stubEnv('TARVOLA_UPDATE_URL', 'http://updates.example/latest.json');
  const errors = vi.fn();
  Platform.updates.events.on('error', errors);
  await AutoUpdateService.do('2.9.0');
  expect(errors).toHaveBeenCalledWith(expect.stringContaining('must use HTTPS'));
});

/*
 * Runs the phone build in a desktop browser, with a fake shell in place of the native one. The
 * fake is made from the real API schema and put into the page before its scripts run; it records
 * the calls the page makes and keeps the listeners the page registers. The test then plays the
 * shell's part by calling those listeners, and looks at the page and the recorded calls.
 */
import { tarvolaApi } from '#common/channel/schema';
import { substituteMapKey } from '#common/map-key';
import { MAP_KEY } from '#stand-ins/cloud/services/support-routes';
import { accessibilityFindings } from '../support/accessibility';
import { expect, test } from '../support/web-fixtures';

declare global {
  /** The test's side of the fake phone shell. */
  var phone: { calls: string[]; listeners: Record<string, (value: unknown) => void> };
}

/** Runs in the page: a shell with every channel and an empty project, which knows one password. */
function installPhoneShell(channels: Record<string, string[]>): void {
  globalThis.phone = { calls: [], listeners: {} };
  const member = (key: string, channel: string) => (argument: ((value: unknown) => void) & { password?: string }) => {
    // Channels that begin with "on" are subscriptions: the listener is stored under the channel's
    // name, a later one replaces it, and nothing is recorded as a call.
    if (channel.startsWith('on')) return void (phone.listeners[channel] = argument);
    // Recorded before the password is checked, so a refused login appears among the calls as well.
    phone.calls.push(`${key}.${channel}`);
    if (channel === 'login' && argument.password !== 'demo') throw new Error('Wrong password.');
    if (key === 'app') return undefined;
    // The empty answers have the shape their group calls for: an object for `user`, a list for the
    // rest.
    return key === 'user' ? {} : [];
  };
  const groups = Object.entries(channels).map(([key, names]) => [
    key,
    Object.fromEntries(names.map((name) => [name, member(key, name)])),
  ]);
  Reflect.set(globalThis, 'mobile', Object.fromEntries(groups));
}

test.use({ build: 'phone', viewport: { width: 390, height: 800 }, permissions: ['clipboard-read'] });

test('the phone build shows its login, the progress overlay and the log page', async ({ page }) => {
  // Only the names are taken, because the argument of an init script has to be serialisable.
  const schema = Object.entries(tarvolaApi.It.schema()).map(([key, table]) => [key, Object.keys(table)]);
  // The function is sent to the page as source text, so it may use nothing from this module. It
  // runs again at each navigation, which gives the page a fresh fake after the reload.
  await page.addInitScript(installPhoneShell, Object.fromEntries(schema));
  // A phone shell answers the pages' own REST paths.
  await page.route('**/web/gmak', (route) => route.fulfill({ json: { k: substituteMapKey(MAP_KEY) } }));
  // Event and value are handed over as an argument, since the inner function runs in the page and
  // cannot see the outer variables. The page must have registered its listener by then.
  const emit = (event: string, value: unknown) =>
    page.evaluate(({ event, value }) => phone.listeners[event](value), { event, value });

  await page.goto('/logs');
  // Browsers have no `global`, `process` or `Buffer` of their own, so the build has to supply
  // them. "ok" is the bytes 6f and 6b.
  expect(await page.evaluate(() => [typeof global, typeof process, Buffer.from('ok').toString('hex')])).toEqual([
    'object',
    'object',
    '6f6b',
  ]);
  await page.locator('#login-btn').click();
  await expect(page.getByRole('alert')).toContainText('Please enter both username and password.');
  await page.getByLabel('E-mail').fill('demo@example.org');
  await page.getByLabel('Password').fill('wrong');
  await page.locator('#login-btn').click();
  await expect(page.getByRole('alert')).toContainText('Wrong password.');
  expect(await accessibilityFindings(page)).toEqual([]);
  await page.getByLabel('Password').fill('demo');
  await page.locator('#login-btn').click();
  await expect(page.getByText('No logs recorded yet.')).toBeVisible();
  // The map script loads in its own time, so its global is waited for rather than checked once.
  await page.waitForFunction(() => 'google' in globalThis);

  await emit('onProgressWindow', { type: 'create' });
  await emit('onProgressWindow', { type: 'progress', value: 42.5 });
  await expect(page.getByRole('dialog')).toContainText(/Synchronizing.*Downloading\.\.\..*42\.5%/);
  await page.locator('#cancel-sync-btn').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  expect(await page.evaluate(() => phone.calls)).toContain('app.cancelProgressWindow');

  await emit('onLog', 'first');
  await emit('onLog', 'second');
  await page.getByRole('button', { name: 'Copy' }).click();
  // Reading the clipboard needs the permission granted above. The two entries come back in order,
  // joined by a line break.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('first\nsecond');
  await page.getByRole('button', { name: 'Clear' }).click();
  await expect(page.getByRole('button', { name: 'Copy' })).toBeDisabled();

  // The log page returns without another login, although the fake shell has been made anew.
  await page.reload();
  await expect(page.getByText('No logs recorded yet.')).toBeVisible();
});

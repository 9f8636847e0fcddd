import type { Page } from '@playwright/test';
import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { findBrowser } from '#desktop/platform/browser/find-browser';
import { steer } from '#stand-ins/control/steer';
import { freePort } from '../../scripts/launch/free-port';
import { expect, test } from '../support/fixtures';
import { hasEnded, processesMentioning } from '../support/processes';
import { Shell } from '../support/shell';
import { signIn } from '../support/sign-in';

/** The first window, whichever it is: all of them share one origin. */
const firstWindow = (shell: Shell) =>
  shell.window((url) => /^http:\/\/tarvola\.localhost\/(?!_)|\/loginForm\//.test(url));

test('a second launch brings the first to the front and ends', async ({ shell, session }) => {
  await firstWindow(shell);
  const activeWindow = () => session.xdotool('getactivewindow').catch(() => '');
  await expect.poll(activeWindow).not.toBe('');
  const window = await activeWindow();
  await session.xdotool('windowminimize', '--sync', window);

  const second = new Shell(session);
  await expect.poll(() => second.process.exitCode).toBe(0);
  expect(second.output).toContain('another instance is already running. Quitting...');
  await expect.poll(activeWindow).toBe(window);
});

test('a killed shell leaves no browser behind, and the next start has its local storage', async ({
  shell,
  session,
  launch,
}) => {
  await (await firstWindow(shell)).evaluate(() => localStorage.setItem('kept', 'yes'));
  await shell.stop();

  const killed = await launch();
  await firstWindow(killed);
  expect(processesMentioning(session.home)).not.toEqual([]);
  await killed.stop('SIGKILL');
  await expect.poll(() => processesMentioning(session.home)).toEqual([]);

  const page = await firstWindow(await launch());
  expect(await page.evaluate(() => localStorage.getItem('kept'))).toBe('yes');
});

test('a window that was on its way when the shell was killed does not keep the profile', async ({
  session,
  launch,
}) => {
  const [wrapper, held, released] = ['slow-browser', 'held', 'released'].map((name) => join(session.home, name));
  const holdWindows = `case "$*" in *--app=*) touch ${held}; until [ -e ${released} ]; do sleep 0.1; done;; esac`;
  // Only a script that stays beside the browser is started for the windows too.
  writeFileSync(wrapper, `#!/bin/sh\n${holdWindows}\n${findBrowser()} "$@"\nexit\n`, { mode: 0o755 });
  const killed = await launch({ environment: { TARVOLA_BROWSER: wrapper } });
  await expect.poll(() => existsSync(held)).toBe(true);
  await killed.stop('SIGKILL');
  const browsers = () => processesMentioning(session.home).filter((id) => !processesMentioning(wrapper).includes(id));
  await expect.poll(browsers).toEqual([]);

  writeFileSync(released, '');
  await expect.poll(() => processesMentioning(session.home)).toEqual([]);
});

test('a change that is on its way when the shell ends reaches the cloud with the next sign-in', async ({
  launch,
  cloud,
}) => {
  test.slow();
  const endings = {
    closed: (shell: Shell, page: Page) => page.close(),
    terminated: (shell: Shell) => shell.stop(),
    'without its browser': (shell: Shell) => shell.killBrowser(),
  };
  const names: (string | undefined)[] = [];
  let shell = await launch();
  let page = await signIn(shell);
  const { id } = await page.evaluate(async () => (await _desktop.item.getAll('animal'))[0]);
  for (const [name, end] of Object.entries(endings)) {
    await cloud.steer('addFault', { path: `/user/animals/${id}`, method: 'PUT', stall: true });
    await cloud.steer('clearRequests');
    const change = page.evaluate((record) => _desktop.item.update('animal', record), { id, name });
    change.catch(() => undefined);
    const sent = async () => (await cloud.steer('requests', `/user/animals/${id}`)).map(({ method }) => method);
    await expect.poll(sent).toContain('PUT');
    await end(shell, page);
    await expect.poll(() => hasEnded(shell.process)).toBe(true);

    await cloud.steer('clearFaults');
    shell = await launch();
    page = await signIn(shell);
    names.push((await cloud.steer('state')).items.animal[id].record.name);
  }
  expect(names).toEqual(Object.keys(endings));
});

test('all that a terminal has started ends with it, and the change that was on its way is kept', async ({
  session,
}) => {
  test.slow();
  const port = await freePort();
  const environment = { TARVOLA_STAND_IN_PORT: `${port}` };
  const cloud = `http://127.0.0.1:${port}`;
  const left = () => processesMentioning(`TARVOLA_STAND_IN_PORT=${port}`, 'environ');

  const closed = await Shell.start(session, { terminal: 'npm start', environment });
  const page = await signIn(closed);
  const second = new Shell(session, { terminal: 'npm start && echo shown', environment });
  await expect.poll(() => second.output).toContain('shown');

  const { id } = await page.evaluate(async () => (await _desktop.item.getAll('animal'))[0]);
  await steer(cloud, 'addFault', { path: `/user/animals/${id}`, method: 'PUT', stall: true });
  page.evaluate((record) => _desktop.item.update('animal', record), { id, name: 'kept' }).catch(() => undefined);
  // The requests arrive in order, so the shell has the change before it answers this one.
  await page.evaluate(() => _desktop.app.isOfflineMode());
  await closed.stop('SIGKILL');
  await expect.poll(left).toEqual([]);

  // Here the reader of the output has ended before there is a window.
  const mute = await Shell.start(session, { terminal: 'npm start | head -n 1', environment });
  const next = await signIn(mute);
  expect((await steer(cloud, 'state')).items.animal[id].record.name).toBe('kept');
  await next.close();
  await expect.poll(left).toEqual([]);
});

test('a missing browser is explained in one sentence', async ({ session }) => {
  const shell = new Shell(session, { environment: { PATH: '', TARVOLA_BROWSER: '' } });
  await expect.poll(() => shell.process.exitCode).toBe(1);
  expect(shell.output).toContain('No browser was found: install Google Chrome, Microsoft Edge or Chromium');
});

test('a browser from a snap keeps its files where a snap may write, and a refusal is shown', async ({
  session,
  launch,
}) => {
  const browser = join(session.home, 'snap-browser');
  const environment = { TARVOLA_BROWSER: browser };
  const refuse = `#!/bin/sh\n# Like /snap/bin/chromium.\necho 'Failed to create a ProcessSingleton for your profile directory' >&2; exit 1\n`;
  const allowed = `${session.home}/snap/chromium/common/`;
  const start = `case "$*" in *--user-data-dir=${allowed}*) exec ${findBrowser()} "$@";; esac`;
  writeFileSync(browser, refuse.replace('echo', `${start}\necho`), { mode: 0o755 });
  const shell = await launch({ environment });
  await firstWindow(shell);
  await shell.stop();

  writeFileSync(browser, refuse);
  const refused = new Shell(session, { environment });
  await expect.poll(() => refused.process.exitCode).toBe(1);
  expect(refused.output).toMatch(new RegExp(`could not be started: .*${allowed}`));
  expect(refused.output, 'in its own words').toContain('Failed to create a ProcessSingleton');
});

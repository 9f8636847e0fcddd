/*
 * Follows a user from registration and the first login through restarts, lost connections, a move
 * to another computer, file dialogs and a change of database. The tests act on the real windows
 * and call the _desktop bridge in the page, while cloud.steer adds faults and reads back what the
 * cloud has received. Pausing the cloud makes it unreachable, whereas freezing it leaves requests
 * unanswered, and the application has to cope with both. Tests that need a stored login turn the
 * keyring on.
 */
import type { Page } from '@playwright/test';
import { hash } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { createPostgresDatabase } from '#desktop/migrations/testing/postgres';
import { DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { expect, test } from '../support/fixtures';
import { signIn, submitSignIn } from '../support/sign-in';

const banner = (page: Page, text: string) => expect(page.locator('.banner', { hasText: text })).toBeVisible();
const database = (page: Page) => page.evaluate(() => _desktop.app.getDatabaseConnection());
const lastSync = (page: Page) => page.evaluate(() => _desktop.app.getLatestSyncTimestamp());

// These tests take the cloud away or make it refuse, which the pages report.
test.beforeEach(({ expectedErrors }) => void expectedErrors.push(/need to be online|Failed to load resource/));

test('registering, signing in online, and signing in again without the cloud', async ({ shell, cloud, launch }) => {
  const login = await submitSignIn(shell, DEMO_EMAIL, 'wrong');
  await banner(login, 'Invalid username or password.');
  await expect(login.getByLabel('Password')).toBeEmpty();

  await login.getByText('Create an account').click();
  await login.getByLabel('Email *').fill('New@example.org');
  // The mismatch comes first because it leaves the form open, so the second round can correct the
  // confirmation and send the same form.
  for (const [confirmation, message] of [
    ['another password', 'Password confirmation does not match.'],
    ['a long password', 'Email sent.'],
  ]) {
    await login.getByLabel('Password *', { exact: true }).fill('a long password');
    await login.getByLabel('Confirm password *').fill(confirmation);
    await login.getByRole('button').click();
    await banner(login, message);
  }
  await login.getByText('re-send the email').click();
  await banner(login, 'Activation email sent.');
  expect((await cloud.steer('state')).letters).toEqual([{ kind: 'activationLink', email: 'new@example.org' }]);
  await login.getByRole('link', { name: 'Sign in' }).click();
  await login.getByText('Forgot Password?').click();
  await login.getByRole('button', { name: 'Submit' }).waitFor();
  await login.getByLabel('Email').fill(DEMO_EMAIL);
  await login.keyboard.press('Enter');
  await banner(login, 'Password reset email sent.');
  await login.getByText('Back to Login').click();
  await expect(login.getByLabel('Email')).toHaveValue(DEMO_EMAIL);

  // The stalled position request holds the first synchronisation, so the progress window stays
  // open long enough to be read. Clearing the faults lets the run finish.
  await cloud.steer('addFault', { path: 'gps/get-data$', stall: true });
  await submitSignIn(shell);
  const progress = await shell.window('/progress/');
  await expect(progress).toHaveTitle('Synchronizing');
  await expect(progress.getByRole('status')).toHaveText(/Downloading new (event|position) data/);
  await cloud.steer('clearFaults');
  const main = await shell.mainWindow();
  // Windows close in their own time, so this polls until the login and progress windows are gone
  // and the main window alone is left.
  await expect.poll(() => shell.pages).toEqual([main]);
  const syncedAt = await lastSync(main);
  await shell.stop();

  await cloud.pause();
  const offline = await launch();
  // Without the cloud, a wrong password and an unknown name have separate messages, while the
  // cloud's answer above covers both with one.
  await banner(await submitSignIn(offline, DEMO_EMAIL, 'wrong'), 'Invalid password.');
  await banner(await submitSignIn(offline, 'nobody@example.org'), 'Unknown username.');
  // A bad link takes the request and never brings the answer.
  await cloud.resume();
  cloud.freeze();
  await submitSignIn(offline);
  const waiting = await offline.window('/progress/');
  await expect(waiting.getByText('Signing in...')).toBeVisible();
  // Closing the progress window gives up the wait for the cloud, and the login must then go on
  // with what is stored on this computer.
  await waiting.close();
  // An equal time shows that no synchronisation took place. If the first login had left no time,
  // the fallback text makes the comparison fail, where undefined would have matched undefined.
  expect(await lastSync(await offline.mainWindow())).toBe(syncedAt ?? 'a time');
});

test('a change made without the cloud reaches it with the next synchronisation', async ({ mainWindow, cloud }) => {
  // The array stays in the page, where the two callbacks fill it, and the handle lets the test
  // read it at the end.
  const switches = await mainWindow.evaluateHandle(() => {
    const seen: string[] = [];
    _desktop.app.onSwitchToOffline(() => seen.push('offline'));
    _desktop.app.onSwitchToOnline(() => seen.push('online'));
    return seen;
  });
  await cloud.pause();
  const deployment = { animalId: 101, collarId: 41004, startDate: '2010-01-01', endDate: '2010-02-01' };
  await mainWindow.evaluate((added) => _desktop.deployment.add(added), deployment);
  // Adding a deployment works offline because the change can wait, but this call needs the cloud
  // and has to be rejected with a clear reason.
  await expect(mainWindow.evaluate(() => _desktop.command.getScheduleTemplates())).rejects.toThrow(
    "Error invoking remote method 'command.getScheduleTemplates': need to be online",
  );
  expect(await mainWindow.evaluate(() => _desktop.app.netIsOnline())).toBe(false);

  await cloud.resume();
  await expect.poll(() => mainWindow.evaluate(() => _desktop.app.netIsOnline())).toBe(true);
  await mainWindow.evaluate(() => _desktop.app.sync());
  // One entry for each switch, in this order, shows that the pages were told once when the cloud
  // went and once when it came back.
  expect(await switches.jsonValue()).toEqual(['offline', 'online']);
  expect((await cloud.steer('state')).deployments.filter(({ collarId }) => collarId === 41004)).toHaveLength(1);
});

test('after a quit the database file alone takes everything to another computer, the waiting changes too', async ({
  mainWindow,
  shell,
  session,
  cloud,
  launch,
}) => {
  await cloud.pause();
  const deployment = { animalId: 101, collarId: 41004, startDate: '2010-01-01', endDate: '2010-02-01' };
  await mainWindow.evaluate((added) => _desktop.deployment.add(added), deployment);
  const { sqlitePath } = await database(mainWindow);
  await mainWindow.close();
  // The file is copied only after the process has ended, so that nothing is still being written to
  // it.
  await expect.poll(() => shell.process.exitCode).toBe(0);

  const home = join(session.home, 'Roaming wolves');
  // The path below the old tarvola folder is kept under the new home. For example, tarvola/a/b.db
  // would become Roaming wolves/a/b.db.
  const moved = join(home, relative(join(session.home, 'tarvola'), sqlitePath));
  mkdirSync(dirname(moved), { recursive: true });
  copyFileSync(sqlitePath, moved);
  await cloud.resume();
  const page = await signIn(await launch({ environment: { TARVOLA_HOME: home } }));
  expect((await database(page)).sqlitePath).toBe(moved);
  // The deployment was never sent from the first home, so the cloud can have it only from the
  // copied file.
  expect((await cloud.steer('state')).deployments.filter(({ collarId }) => collarId === 41004)).toHaveLength(1);
});

test('files travel from a page to the disk and to the cloud', async ({ mainWindow, shell, session, cloud }) => {
  const path = join(session.home, 'saved.bin');
  const save = () =>
    mainWindow.evaluate(() => _desktop.app.saveFile(Uint8Array.of(0, 255, 128), 'data.bin').catch(String));
  // The page's call waits for the dialog, so both must run together. An answer without a path
  // cancels the dialog, and the rejection arrives as text.
  expect((await Promise.all([save(), shell.answerFileDialog()]))[0]).toContain('cancel');
  await Promise.all([save(), shell.answerFileDialog(path)]);
  // The byte 255 does not occur in valid UTF-8, so a detour through text on the way to the disk
  // would change the content.
  expect([...readFileSync(path)]).toEqual([0, 255, 128]);

  await Promise.all([mainWindow.evaluate(() => _desktop.app.setMotionBinPath()), shell.answerFileDialog(session.home)]);
  expect(await database(mainWindow)).toMatchObject({ motionBinPath: session.home });

  await mainWindow.evaluate(() =>
    _desktop.app.reportIssue('Subject', 'Text', [{ name: 'data.bin', content: Uint8Array.of(0, 255, 128) }], true),
  );
  // The checksum shows that the attachment arrived byte for byte. The log is not among the files
  // passed in, so the application must have added it.
  const files = expect.arrayContaining([
    { name: 'data.bin', type: 'application/octet-stream', size: 3, sha256: hash('sha256', Uint8Array.of(0, 255, 128)) },
    expect.objectContaining({ name: 'all.log.txt' }),
  ]);
  expect(await cloud.steer('letters')).toMatchObject([{ kind: 'issue', content: { files } }]);
});

test.describe('with secure storage', () => {
  test.use({ keyring: true });

  test('the login and the database choice outlast a restart, the login not a logout', async ({
    mainWindow,
    shell,
    launch,
    cloud,
    devices,
  }) => {
    // The connection form calls the field username, while the test database calls it user.
    const { user: username, ...server } = await createPostgresDatabase();
    await mainWindow.evaluate((connection) => _desktop.app.connectToPostgres(connection), { ...server, username });
    const credentials = join(dirname((await database(mainWindow)).sqlitePath), 'credentials.enc');
    // Latin-1 gives each byte one character, so the encrypted file can be searched as text.
    expect(readFileSync(credentials, 'latin1')).not.toContain('demo');
    await shell.stop();

    // Without the cloud, all that the window shows comes from PostgreSQL.
    await cloud.pause();
    const restarted = await launch();
    // Nobody signs in here, so the main window opens only if the stored login was read.
    const page = await restarted.mainWindow();
    const { host, port } = server;
    // The comparison is exact, so a password among the returned settings would fail it.
    expect((await database(page)).postgresConnection).toEqual({ host, port, username, database: server.database });
    expect(await page.evaluate(() => _desktop.item.getAll('collar'))).toHaveLength(5);
    // In the field, collars are read over Bluetooth.
    const isAvailable = () => page.evaluate(() => _desktop.connection.isNativeBleAvailable());
    await Promise.all([devices.steer('setAdapter', 'on'), expect.poll(isAvailable).toBe(true)]);
    await cloud.resume();
    await page.evaluate(() => _desktop.app.connectToSqlite());
    expect(await database(page)).toMatchObject({ type: 'sqlite' });

    await page.evaluate(() => void _desktop.auth.logout());
    // Logging out must delete the stored login, which is why the next line has to sign in again.
    await expect.poll(() => existsSync(credentials)).toBe(false);
    expect(await lastSync(await signIn(restarted))).toBeDefined();
  });
});

/*
 * Tests the header's desktop controls through the screen, with a fake bridge in place of the
 * shell. The fakes answer from local variables, so a test changes what the shell reports by
 * changing a variable. Storage is emptied before each test, as the connection form would otherwise
 * start with settings from the one before.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import type { DatabaseConnectionDto, PostgresConnectionDto } from '#common/records/desktop';
import { click, control, eventually, find, openDialog, render, texts, type } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { frameProviders } from '../testing/frame-providers';
import { DatabaseConnectionDialogComponent } from './database-dialog/database-connection-dialog.component';
import { ProgressBarComponent } from './progress-bar/progress-bar.component';

beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({ providers: frameProviders() });
});

const sqlite: DatabaseConnectionDto = {
  type: 'sqlite',
  sqlitePath: '/db',
  motionBinPath: '/motion',
  defaultMotionPath: '/motion',
};

// Without a switch the tab must leave the form alone, so the typed password is still there. With a
// switch it shows the new connection, which empties the password.
test.each([
  { didSwitch: false, connected: 'SQLite (connnected)', password: 'secret' },
  { didSwitch: true, connected: 'PostgreSQL (connnected)', password: '' },
])('after a failed connect the tab shows $connected', async ({ didSwitch, connected, password }) => {
  let connection = sqlite;
  const connectToPostgres = ({ host, port, database, username }: PostgresConnectionDto) => {
    // Switches first and throws afterwards: the call fails although the other database is now in
    // use.
    if (didSwitch) connection = { ...sqlite, type: 'postgres', postgresConnection: { host, port, database, username } };
    throw new Error('failed');
  };
  const shell = fakeDesktopBridge({ app: { getDatabaseConnection: () => connection, connectToPostgres } });
  await openDialog(DatabaseConnectionDialogComponent);
  await click(await eventually(() => find('input[value=postgres]')));
  for (const [field, text] of Object.entries({
    host: 'h',
    port: '5432',
    database: 'd',
    username: 'u',
    password: 'secret',
  })) {
    // Checked before each field is filled, so it also proves that four of the five are not enough.
    expect(control('Connect')).toHaveProperty('disabled', true);
    await type(`.${field} input`, text);
  }
  await click('Connect');

  // The failure makes the tab ask for the connection once more; what it shows is settled only
  // after that.
  await eventually(() => expect(shell.callsTo('app', 'getDatabaseConnection')).toHaveLength(3));
  await eventually(() => expect(texts('mat-radio-button')).toContain(connected));
  expect(find<HTMLInputElement>('.password input').value).toBe(password);
  // The emptied password is required, yet must not be marked as an error after the reset.
  expect(texts('mat-error')).toEqual([]);
  // The port is stored as a number and the password not at all.
  expect(localStorage.getItem('postgresFormData')).toBe('{"host":"h","port":5432,"database":"d","username":"u"}');
});

test('a motion folder without access is marked and cannot be viewed, until another is chosen', async () => {
  let motionBinAccess = false;
  // The assignment also yields the `true` for `success`. The next `getDatabaseConnection` reads
  // the changed variable.
  const setMotionBinPath = () => ({ success: (motionBinAccess = true) });
  fakeDesktopBridge({ app: { getDatabaseConnection: () => ({ ...sqlite, motionBinAccess }), setMotionBinPath } });
  await openDialog(DatabaseConnectionDialogComponent);
  await click(await eventually(() => control('Motion Files ⚠️')));
  expect(await eventually(() => control('View'))).toHaveProperty('disabled', true);
  await click('Browse');
  await eventually(() => expect(control('View')).toHaveProperty('disabled', false));
  expect(texts('desktop-no-access-sign')).toEqual([]);
});

test('the download history opens by itself and tells failures from upload warnings', async () => {
  // The three devices stand for a running download without progress yet, a finished one with a
  // mere warning, and one with a real failure.
  const device = (deviceId: number) => ({ deviceId, deviceClass: { name: 'Collar' } });
  const downloads = [
    { deviceConnection: device(1), current: { dataType: 'POSITION' }, done: [] },
    { deviceConnection: device(2), overallProgress: 100, done: [{ dataType: 'POSITION', error: 'need to be online' }] },
    { deviceConnection: device(3), overallProgress: 40, done: [{ dataType: 'ACTIVITY', error: 'timeout' }] },
  ];
  await render(ProgressBarComponent, { downloads });
  // Nothing was clicked before this, so the entries are found only if the menu opened by itself.
  expect(texts('.entry span:not(:empty)')).toEqual(
    [
      ['Collar 1', '0%', 'downloading POSITION data'],
      ['Collar 2', 'complete'],
      ['Collar 3', '40%', 'Error downloading ACTIVITY data'],
    ].flat(),
  );
});

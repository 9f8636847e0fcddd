/*
 * Tests moving the local data between the SQLite file and a PostgreSQL server: what is carried
 * over, what blocks the move, what is left behind and how the user is told. The tests call the
 * same handlers as the pages, against a simulated cloud that can be paused. Spies on
 * AppService.send catch the notices, and a replaced setPostgres lets a test act in the middle of a
 * change.
 */
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { AnyEventDto } from '#common/records/events/any-event';
import { CryptService } from '#desktop/database/crypt.service';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { PositionEntity } from '#desktop/database/entities/events/position.entity';
import { ShareEntity } from '#desktop/database/entities/items/share.entity';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { LibService } from '#desktop/database/lib.service';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { administer, createMigratedPostgres } from '#desktop/database/testing/test-database';
import { useDatabase } from '#desktop/database/testing/use-database';
import { ConnectionService } from '#desktop/hardware/connections/connection.service';
import { createPostgresDatabase } from '#desktop/migrations/testing/postgres';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { COLLEAGUE_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { AppService } from '../app/app.service';
import { call, useHandlers } from '../handlers/testing/use-handlers';

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);
useHandlers();

const addGroup = (name: string) => call('item', 'add', 'animalGroup', { id: null, name, membersIds: [101] });
const groupsInCloud = () => cloud.store.items('animalGroup').map(({ record }) => record.name);
/**
 * Each call creates a database of its own. The connection that the handler takes calls the user
 * name username, hence the renaming.
 */
const newServer = async () => {
  const { user: username, ...server } = await createPostgresDatabase();
  return { ...server, username };
};
/**
 * The collar number comes back in the expected messages, so both have to change together.
 */
const position: AnyEventDto = {
  idDevice: 41001,
  acquisitionTime: '2024-01-01T00:00:00.000Z',
  latitude: 60,
  longitude: 15,
  originCode: 'COLLAR',
};
/**
 * Taken before any test replaces it, so that a replacement can still call the real method.
 */
const { setPostgres } = LibService;
const databaseInUse = () => LibService.databaseConnection?.type;

// Every test starts with a file that is in step with the cloud, but offline. A test that needs the
// cloud has to resume it first.
beforeEach(async () => {
  await run();
  await cloud.pause();
  Lib.offline = true;
});

// The first attempt is refused because the new group and the position exist only in the file. The
// second uses the same server and succeeds, since the cloud now answers and takes both.
test('work that was done offline is sent before the database changes, and keeps it from being left', async () => {
  await addGroup('Field');
  await call('event', 'fileImport', 'Position', [position]);
  const server = await newServer();
  await expect(call('app', 'connectToPostgres', server)).rejects.toMatch(
    '1 change and events of collar 41001 must reach the cloud first. Synchronize and try again.',
  );
  expect(databaseInUse()).toBe('sqlite');

  await cloud.resume();
  await call('app', 'connectToPostgres', server);
  expect(databaseInUse()).toBe('postgres');
  expect(groupsInCloud()).toContain('Field');
  expect((await call('item', 'getAll', 'animalGroup')).map(({ name }) => name)).toContain('Field');
  // The array has to match in length too, so the position was uploaded exactly once.
  expect(cloud.control.requests('uploadCollector')).toMatchObject([{ status: 200 }]);
});

// Of the two notices, the signed-in user's own has to appear in the new database. The colleague's
// stays behind and is merely counted in the message.
test('what the user has not read goes along to the other database and back, and what others have not read is named', async () => {
  const refusal = { title: 'Animal Freya', text: 'You had entered: Weight (kg): 21.5' };
  const noteFor = (email: string) => InsertQuery.do(new WorkNoticeEntity(email, refusal.title, refusal.text));
  await noteFor(Lib.userEmail);
  await noteFor(COLLEAGUE_EMAIL);
  await cloud.resume();
  const send = vi.spyOn(AppService, 'send');
  await call('app', 'connectToPostgres', await newServer());
  expect(await call('app', 'getWorkNotices')).toMatchObject([refusal]);
  const notice =
    'Synchronized with Tarvola Web, but not all was taken over as you entered it. ' +
    'Only in the SQLite database until you go back to it: 1 notice to other users.';
  expect(send).toHaveBeenCalledWith('app', 'onLog', notice, 'info');

  // The notice was written to the file first and has since been in the other database. Back in the
  // file it must be there once, not twice.
  await call('app', 'connectToSqlite');
  const notices = await call('app', 'getWorkNotices');
  expect(notices).toMatchObject([refusal]);
  expect(notices).toHaveLength(1);
});

// One notice is removed before the change and one after it, while a third arrives in between.
// Removal has to hit the notices it is given, not all that are unread at that moment.
test('a notice that comes while the user reads another stays unread, though the database changes meanwhile', async () => {
  for (const title of ['Read', 'Shown']) await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, title, 'Refused.'));
  const [read, ...shown] = await call('app', 'getWorkNotices');
  await call('app', 'removeWorkNotices', [read]);
  await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, 'New', 'Refused.'));
  await call('app', 'connectToPostgres', await newServer());
  // These objects were fetched from the file, yet the new database has to recognise them.
  await call('app', 'removeWorkNotices', shown);
  expect(await call('app', 'getWorkNotices')).toMatchObject([{ title: 'New' }]);
});

// Events that a reader may not send could never reach the cloud, so they must not block the switch
// as the position in the first test does. The message names their collar instead.
test('a switch names the events that the user has read from a collar, but may not send', async () => {
  await UpdateQuery.byKey(ShareEntity, { role: 'READER' }, ['userEmail', Lib.userEmail]);
  await InsertQuery.localEvents([new PositionEntity(position, true)]);
  const send = vi.spyOn(AppService, 'send');
  await call('app', 'connectToPostgres', await newServer());
  // Just the end of the message is compared, because its beginning tells how the synchronisation
  // went.
  const notice = expect.stringContaining('until you go back to it: events of collar 41001.');
  expect(send).toHaveBeenCalledWith('app', 'onLog', notice, 'info');
});

// Unsent work blocks the way to a server, but not the way back. The group added offline stays in
// PostgreSQL and is counted as 1 change.
test('the way back to the file is open at any time, and tells what stays behind', async () => {
  const server = await newServer();
  await cloud.resume();
  await call('app', 'connectToPostgres', server);
  await cloud.pause();
  Lib.offline = true;
  await addGroup('Desk');
  const send = vi.spyOn(AppService, 'send');
  expect(await call('app', 'connectToSqlite')).toEqual({ success: true });
  expect(databaseInUse()).toBe('sqlite');
  // The file must still accept the password, because an offline login is checked against the hash
  // stored there.
  await CryptService.validatePassword(DEMO_PASSWORD);
  const notice =
    'Synchronization failed, so this database is as it was last synchronized. Cause: Tarvola Web has not answered. ' +
    'Only in the PostgreSQL database until you go back to it: 1 change.';
  expect(send).toHaveBeenCalledWith('app', 'onLog', notice, 'info');
});

// Unlike positions, imported activity does not block the switch even while offline, and is named
// in the message. The new database has never been synchronised, so it has no time to show.
test('a switch made offline shows how old the new database is, and tells what activity stays behind', async () => {
  const latest = () => call('app', 'getLatestSyncTimestamp');
  const latestInFile = await latest();
  await call('event', 'fileImport', 'Activity', [position]);
  const send = vi.spyOn(AppService, 'send');
  await call('app', 'connectToPostgres', await newServer());
  expect(await latest()).toBeUndefined();
  const notice =
    'Synchronization failed, so this database has none of your data yet. Cause: Tarvola Web has not answered. ' +
    'Only in the SQLite database until you go back to it: activity of collar 41001.';
  expect(send).toHaveBeenCalledWith('app', 'onLog', notice, 'info');

  await call('app', 'connectToSqlite');
  // Had the file no time at the start, this text would make the comparison fail. Two undefined
  // values therefore cannot pass as equal.
  expect(await latest()).toBe(latestInFile ?? 'a time');
});

// Covers three conflicts in turn: a running download, a second switch during the first, and an
// import and an edit in the middle of the change.
test('a download keeps the database from changing, and the change keeps imports and edits from being split or left behind', async () => {
  const server = await newServer();
  await cloud.resume();
  const downloads = vi.spyOn(ConnectionService, 'getActiveDownloads');
  // Reports a running download once, so the switches further down are not held up by it.
  downloads.mockReturnValueOnce([{ deviceId: 41001, dataType: 'POSITION' }]);
  await expect(call('app', 'connectToPostgres', server)).rejects.toMatch('A download from a device is running.');

  const outcomes: Promise<unknown>[] = [];
  // The import and the edit begin just before the real change of connection. Their outcomes are
  // collected without being awaited, so the change goes on regardless.
  vi.spyOn(LibService, 'setPostgres').mockImplementation((...switched) => {
    const begun = [call('event', 'fileImport', 'Position', [position]), addGroup('Meanwhile')];
    outcomes.push(Promise.allSettled(begun));
    return setPostgres(...switched);
  });
  // Both switches start before either has ended. The first wins and the second is refused.
  const switches = [server, server].map((connection) => call('app', 'connectToPostgres', connection));
  expect((await Promise.allSettled(switches)).map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  const refusal = { status: 'rejected', reason: 'The database is being changed. Try again when that is done.' };
  expect(await outcomes[0]).toEqual([refusal, refusal]);
  // An edit after the change reaches the cloud, which shows that the refusal ended with the
  // change.
  await addGroup('Afterwards');
  expect(groupsInCloud()).toContain('Afterwards');
});

// A proxy stands between the shell and the server and stops passing data on without closing the
// connection. The shell therefore sees no error, just silence, and has to give up by itself.
test('a server that falls silent during the change leaves the old database open for changes', async () => {
  const server = await newServer();
  let silentAfter = 20_000;
  const proxy = createServer((client) => {
    const upstream = connect(server.port, server.host);
    // Counts down the bytes from the shell. After 19,500 bytes a chunk of 600 brings the counter
    // to -100 and is dropped, as is everything after it.
    client.on('data', (data) => (silentAfter -= data.length) > 0 && upstream.write(data));
    upstream.pipe(client, { end: false });
    // A socket error without a listener would be thrown and end the test run.
    for (const socket of [client, upstream]) socket.on('error', () => undefined);
    client.on('close', () => upstream.destroy());
  }).listen(0, '127.0.0.1');
  onTestFinished(() => void proxy.close());
  await once(proxy, 'listening');
  const { port } = proxy.address() as AddressInfo;

  // Just these two timers are faked, so the sockets go on working in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const change = call('app', 'connectToPostgres', { ...server, host: '127.0.0.1', port });
  // Turns a rejection into text at once, so it is not reported as unhandled while the clock is
  // moved on.
  const outcome = change.then(() => 'changed', String);
  await expect.poll(() => silentAfter).toBeLessThan(0);
  // A minute passes on the faked clock, enough for the shell's time limit to run out without a
  // real wait.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await outcome).toContain('Migration failed');
  expect(databaseInUse()).toBe('sqlite');
  await addGroup('Afterwards');
});

// The tables exist already, so the failure comes with the first insert and not while they are
// created. The file must remain in use and readable.
test('a server that takes no rows leaves the old database in use', async () => {
  const { database } = await createMigratedPostgres();
  // This default applies to sessions opened later, so the shell's own connection will be
  // read-only.
  await administer((client) => client.query(`alter database ${database} set default_transaction_read_only = on`));
  await InsertQuery.do(UserEntity.fromEmail(Lib.userEmail));
  await cloud.resume();
  const change = call('app', 'connectToPostgres', { ...(await newServer()), database: String(database) });
  await expect(change).rejects.toMatch('cannot execute INSERT in a read-only transaction');
  expect(databaseInUse()).toBe('sqlite');
  expect(await call('item', 'getAll', 'animal')).not.toEqual([]);
});

// The sign-out begins in the middle of the change. That PostgreSQL is in use once it has finished
// shows that it waited for the change, and with no user left the synchronisation must not run.
test('a sign-out while the database changes waits for it, and nothing is synchronised for nobody', async () => {
  const server = await newServer();
  const sync = vi.spyOn(AppService, 'sync');
  let left: Promise<unknown> | undefined;
  vi.spyOn(LibService, 'setPostgres').mockImplementation((...switched) => {
    // The type is read after the sign-out has ended, not when it begins.
    left = AppService.unset().then(databaseInUse);
    return setPostgres(...switched);
  });
  await call('app', 'connectToPostgres', server);
  expect(await left).toBe('postgres');
  expect(sync).not.toHaveBeenCalled();
});

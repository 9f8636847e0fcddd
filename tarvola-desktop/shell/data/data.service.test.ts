import { beforeEach, expect, test, vi } from 'vitest';
import { LibService } from '#desktop/database/lib.service';
import { useDatabase } from '#desktop/database/testing/use-database';
import { createPostgresDatabase } from '#desktop/migrations/testing/postgres';
import { Lib } from '#desktop/support/lib';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { AppService } from '../app/app.service';
import { call, useHandlers } from '../handlers/testing/use-handlers';

const cloud = await useStandIns('small');
const { run } = useSynchronisation(useDatabase(), cloud);
useHandlers();

const addGroup = (name: string) => call('item', 'add', 'animalGroup', { id: null, name, membersIds: [101] });
const groupsInCloud = () => cloud.store.items('animalGroup').map(({ record }) => record.name);
const newServer = async () => {
  const { user: username, ...server } = await createPostgresDatabase();
  return { ...server, username };
};
const databaseInUse = () => LibService.databaseConnection?.type;

beforeEach(async () => {
  await run();
  await cloud.pause();
  Lib.offline = true;
});

test('work that was done offline is sent before the database changes, and keeps it from being left', async () => {
  await addGroup('Field');
  const position = { idDevice: 41001, acquisitionTime: '2024-01-01T00:00:00.000Z', latitude: 60, longitude: 15 };
  await call('event', 'fileImport', 'Position', [{ ...position, originCode: 'COLLAR' }]);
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
  expect(cloud.control.requests('uploadCollector')).toMatchObject([{ status: 200 }]);
});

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
  const notice =
    'Synchronization failed, so this database is as it was last synchronized. ' +
    'Only in the PostgreSQL database until you go back to it: 1 change.';
  expect(send).toHaveBeenCalledWith('app', 'onLog', notice, 'info');
});

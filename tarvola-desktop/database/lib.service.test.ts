/*
 * Checks what `LibService` keeps, refuses or rebuilds when the application starts again. A restart
 * is another call of `set`, which closes the open sources, opens the SQLite file and then follows
 * the choice stored in it. The tests prepare a state through the queries or by changing `home`,
 * restart, and look at the rows, the files on disk or the error.
 */
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { sql } from 'kysely';
import { expect, test, vi } from 'vitest';
import {
  DesktopDatabaseEntity,
  NO_SECURE_STORAGE,
  UNREADABLE_PASSWORD,
} from './entities/desktop/desktop-database.entity';
import { DesktopDeviceEntity } from './entities/desktop/desktop-device.entity';
import { DesktopWindowEntity } from './entities/desktop/desktop-window.entity';
import { LibService } from './lib.service';
import { InsertQuery } from './queries/insert.query';
import { SelectQuery } from './queries/select.query';
import { UpdateQuery } from './queries/update.query';
import { createMigratedPostgres } from './testing/test-database';
import { useDatabase } from './testing/use-database';

const home = useDatabase();
/**
 * Passes the same config object each time, so a change to `home.config` takes effect at the next
 * restart.
 */
const restart = () => LibService.set(home.config);

/**
 * Searches the raw bytes of every file below the folder, so it also finds text that a database
 * file still holds but no query would return.
 */
function filesHolding(text: string): string[] {
  return readdirSync(home.folder, { recursive: true, encoding: 'utf8' }).filter((name) => {
    const path = join(home.folder, name);
    return statSync(path).isFile() && readFileSync(path).includes(text);
  });
}

test('the choice of PostgreSQL and of the motion folder survives restarts, and its password is never in clear', async () => {
  const connection = await createMigratedPostgres();
  const motionBinPath = join(home.folder, 'elsewhere');
  await LibService.setPostgres(connection);
  await LibService.setMotionBinPath(motionBinPath);
  await InsertQuery.do(DesktopDeviceEntity.fromDto({ id: 12 }));
  await InsertQuery.orSync(DesktopWindowEntity.fromDto({ width: 800, isMaximized: true }));

  await restart();
  expect(LibService.databaseConnection).toMatchObject({ postgresConnection: connection, motionBinPath });
  // The device was written while PostgreSQL was the main store, so finding it shows that the
  // restart went back to that server.
  expect(await SelectQuery.all(DesktopDeviceEntity)).toEqual([{ composite: '12', id: 12, disableSync: false }]);
  expect(filesHolding(connection.password!)).toEqual([]);

  await LibService.setSqlite();
  await restart();
  expect(await SelectQuery.one(DesktopDatabaseEntity)).toEqual({ id: 1, databaseType: 'sqlite', motionBinPath });
  // The device row stayed behind in PostgreSQL. The window row was written during that time too,
  // yet it is found below, because it is kept in the SQLite file whichever store is the main one.
  expect(await SelectQuery.all(DesktopDeviceEntity)).toEqual([]);
  expect(await SelectQuery.dto.one(DesktopWindowEntity)).toEqual({ width: 800, isMaximized: true });
});

test('a password that an earlier version stored in clear still connects and is then encrypted', async () => {
  const connection = await createMigratedPostgres();
  await LibService.setPostgres(connection);
  // Overwrites the encrypted password with the clear one. At the restart the password then equals
  // the stored text, which is the case in which `reopenPostgres` encrypts it after a successful
  // login.
  await UpdateQuery.byId(DesktopDatabaseEntity, { pgPassword: connection.password }, 1);

  await restart();
  expect(LibService.getSource().kind).toBe('postgres');
  expect(filesHolding(connection.password!)).toEqual([]);
});

test('a start that cannot decrypt the password names that as the reason, and keeps it for the next start', async () => {
  const connection = await createMigratedPostgres();
  await LibService.setPostgres(connection);
  // Fails for one call only, so the second restart can decrypt again and proves that the failed
  // start left the stored password alone.
  vi.spyOn(home.provider.secureStorage, 'decrypt').mockRejectedValueOnce(new Error('made under another key'));
  await expect(restart()).rejects.toBe(UNREADABLE_PASSWORD);
  await restart();
  expect(LibService.databaseConnection).toMatchObject({ postgresConnection: connection });
});

test('a refused login or a missing secure storage changes nothing; a stored server that is gone stops the start', async () => {
  const connection = await createMigratedPostgres();
  // The login fails before `setPostgres` touches the main source or the stored row.
  await expect(LibService.setPostgres({ ...connection, password: 'wrong' })).rejects.toThrow(/password/);
  home.provider.hasSecureStorage = false;
  // Here the login succeeds and the failure comes while the choice is being stored, when
  // `sources.main` already points at PostgreSQL. The check for `sqlite` below proves that the
  // former source was put back.
  await expect(LibService.setPostgres(connection)).rejects.toBe(NO_SECURE_STORAGE);
  expect(LibService.getSource().kind).toBe('sqlite');
  expect(await SelectQuery.one(DesktopDatabaseEntity)).toMatchObject({ databaseType: 'sqlite' });

  // Writes the row directly, because `setPostgres` would not store a server that it cannot reach.
  // Nothing is expected to listen on port 1.
  await UpdateQuery.byId(DesktopDatabaseEntity, { databaseType: 'postgres', pgHost: '127.0.0.1', pgPort: 1 }, 1);
  await expect(restart()).rejects.toThrow(/ECONNREFUSED/);
});

test('a failing migration stops a production start; a development start rebuilds the database', async () => {
  await InsertQuery.do(DesktopDeviceEntity.fromDto({ id: 12 }));
  // Forgets which migrations ran but leaves their tables, so the next run tries to create tables
  // that exist.
  await sql`delete from migrations`.execute(LibService.getSource().db);
  // `toMatch` needs a string, and `initDb` does throw the bare message rather than an `Error`.
  await expect(restart()).rejects.toMatch(/^Migration failed with error: .*already exists\.$/);

  home.config.app.type = 'dev';
  await restart();
  expect(home.log()).toContain('App is in dev mode: database will be dropped and migrations rerun...');
  expect(await SelectQuery.all(DesktopDeviceEntity)).toEqual([]);
});

test('dropping at the start is refused in production, and otherwise takes the motion files too', async () => {
  await InsertQuery.do(DesktopDeviceEntity.fromDto({ id: 12 }));
  writeFileSync(join(home.config.db.motionBinPath, 'recording.bin'), '');
  home.config.db.dropOnStart = true;
  // The refusal comes before anything is dropped or deleted, so the recording is still there.
  await expect(restart()).rejects.toBe('cannot drop database in production');
  expect(readdirSync(home.config.db.motionBinPath)).toHaveLength(1);

  home.config.app.type = 'dev';
  await restart();
  expect(await SelectQuery.all(DesktopDeviceEntity)).toEqual([]);
  // Only the files inside are deleted; the motion folder itself remains and can be read.
  expect(readdirSync(home.config.db.motionBinPath)).toEqual([]);
});

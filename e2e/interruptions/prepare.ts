/*
 * Builds once the folders from which trials start: a cloud with a collar, a database after signing
 * in, one with work waiting for upload, and that same one under an older schema. Each is derived
 * from the one before, so the order of the steps in `prepare` is fixed. The collar's memory and
 * the counts taken from the cloud at the start are handed on for later comparison.
 */
import { cp, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { Kysely, sql, SqliteDialect } from 'kysely';
import { MigrationService } from '#desktop/migrations/migration.service';
import { changeSchema, queryRunnerOn } from '#desktop/migrations/runner';
import type { Memory } from '#stand-ins/devices/firmware/memory';
import { StandIns } from '#stand-ins/stand-ins';
import { waitFor } from '../support/processes';
import { signIn } from '../support/sign-in';
import { collarMemory, plugCollar } from './collar';
import { workOffline } from './offline-work';
import { Stage } from './stage';
import { cloudEvents, databaseFile, dataFolder, rowCounts } from './stored';

/** `standIns` is the cloud and the collar, and lies under each of the others, which hold a database. */
export type FolderName = 'standIns' | 'synchronised' | 'queued' | 'outdated';

export interface Prepared {
  folder(name: FolderName): string;
  /**
   * What the collar holds at the start of each trial, as written to its file.
   */
  memory: Memory;
  cloudEvents: string[];
  /**
   * Counted before the offline work, so that commands added later can be told apart.
   */
  commandCount: number;
  /**
   * Deletes all folders; whoever called `prepare` has to call it when done.
   */
  remove(): Promise<void>;
}

/** The oldest schema that can hold all of the offline work. */
const outdatedStep = 'AddedUploadFlag';

async function revertMigrations(file: string): Promise<void> {
  const series = MigrationService.get('sqlite');
  // Everything after the named step is to be undone: with the step at position 4 of 0 to 6, these
  // are 5 and 6. The step must exist in the series, or all migrations would be selected.
  const newer = series.slice(series.findIndex(({ name }) => name.startsWith(outdatedStep)) + 1);
  const database = new Kysely<unknown>({ dialect: new SqliteDialect({ database: new Database(file) }) });
  await changeSchema(database, 'sqlite', async (connection) => {
    // Newest first, since a later migration may build on an earlier one. Deleting its row as well
    // makes the step count as not yet run.
    for (const migration of newer.toReversed()) {
      await migration.down(queryRunnerOn(connection));
      await sql`delete from migrations where name = ${migration.name}`.execute(connection);
    }
  }).finally(() => database.destroy());
}

async function copyDatabase(from: string, to: string): Promise<void> {
  await mkdir(dataFolder(to), { recursive: true });
  const database = new Database(databaseFile(from), { readonly: true });
  // The shell still has the source open. SQLite's backup gives a consistent copy even then, which
  // copying the file alone would not ensure.
  await database.backup(databaseFile(to)).finally(() => database.close());
  // The row names the first home's motion folder; a shell that finds none writes its own.
  new Database(databaseFile(to)).exec('delete from desktop_database_entity').close();
}

/** Lets one undisturbed shell make the folders from which all trials start. */
export async function prepare(): Promise<Prepared> {
  const root = await mkdtemp(join(tmpdir(), 'tarvola-prepared-'));
  const folder = (name: FolderName) => join(root, name);
  const remove = () => rm(root, { recursive: true });
  try {
    const standInFolder = join(folder('standIns'), 'stand-ins');
    const cloud = await StandIns.start({ project: 'small', folder: standInFolder });
    // Read before the cloud stops and before any trial work, as the state to compare with.
    const inCloud = { cloudEvents: cloudEvents(cloud.store), commandCount: cloud.store.state.commands.length };
    await cloud.stop();
    const memory = collarMemory(Date.now());
    await mkdir(join(standInFolder, 'devices'));
    await writeFile(join(standInFolder, 'devices', 'collar.json'), JSON.stringify(memory));

    await Stage.use([folder('standIns')], async (stage) => {
      const page = await signIn(await stage.start());
      await copyDatabase(stage.home, folder('synchronised'));
      // The cloud is paused only after the first copy and before the work, so that the changes
      // stay in the queues and reach only the second copy.
      await stage.cloud.pause();
      await workOffline(page);
      await plugCollar(stage, page);
      // Plugging the collar in leaves a record to upload. The copy waits for it, or the queue in
      // the folder might lack it.
      await waitFor('the record of the read', () => rowCounts(stage.home)['read_command_upload_entity'] === 1);
      await copyDatabase(stage.home, folder('queued'));
    });
    // The older database starts as a copy, so it holds the same waiting work; only its schema is
    // taken back.
    await cp(folder('queued'), folder('outdated'), { recursive: true });
    await revertMigrations(databaseFile(folder('outdated')));
    return { folder, memory, ...inCloud, remove };
  } catch (error) {
    // After a failure the caller gets no `remove`, so the folder is deleted here before the error
    // is passed on.
    await remove();
    throw error;
  }
}

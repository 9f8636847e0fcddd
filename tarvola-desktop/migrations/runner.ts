import { type Kysely, sql } from 'kysely';
import { errorMessage, failureField } from '#desktop/support/failures/failure-text';
import { type Migration, type QueryRunner, timestampOf } from './migration';
import { MigrationService } from './migration.service';
import { HELD_UP } from './postgres/keep-views';
import type { DatabaseKind } from './schema/dialect';

export interface RunOptions {
  /** Defaults to the whole series of the database's kind. */
  migrations?: readonly Migration[];
  log?: (line: string) => void;
}

/** Any number will do, as long as every installation uses the same one. */
const postgresLockKey = 1744121301305;

/**
 * Runs the steps that the database has not recorded yet, oldest first, and returns their names. A step and its record
 * take effect together or not at all; a failure ends the run with the database's error and keeps the steps before it.
 * Only what widens columns may be held up by another account. It waits for a later run, and the other steps go on.
 */
export function runMigrations<Tables>(
  database: Kysely<Tables>,
  kind: DatabaseKind,
  { migrations = MigrationService.get(kind), log }: RunOptions = {},
): Promise<string[]> {
  return changeSchema(database, kind, async (connection) => {
    const recorded = await recordedNames(connection, kind);
    const pending = migrations
      .filter(({ name }) => !recorded.has(name))
      .toSorted((a, b) => timestampOf(a) - timestampOf(b));
    if (pending.length === 0) {
      log?.('No new migrations to run');
      return [];
    }

    log?.('Running migrations');
    const names: string[] = [];
    for (const migration of pending) {
      const step = connection.transaction().execute(async (transaction) => {
        await migration.up(queryRunnerOn(transaction));
        await sql`insert into "migrations" ("timestamp", "name")
          values (${timestampOf(migration)}, ${migration.name})`.execute(transaction);
        names.push(migration.name);
      });
      await step.catch((failure: unknown) => {
        if (failureField(failure, 'code') !== HELD_UP) throw failure;
        log?.(`${migration.name} waits for a later start: ${errorMessage(failure)}`);
      });
    }
    log?.(`Successfully run migrations: ${names.join(', ')}`);
    return names;
  });
}

/** Also drops the record of run steps, so that the next run starts from the first one. */
export function dropAllTables<Tables>(database: Kysely<Tables>, kind: DatabaseKind): Promise<void> {
  const cascade = sql.raw(kind === 'postgres' ? 'cascade' : '');

  return changeSchema(database, kind, (connection) =>
    connection.transaction().execute(async (transaction) => {
      for (const name of await tableNames(transaction, kind)) {
        await sql`drop table ${sql.id(name)} ${cascade}`.execute(transaction);
      }
    }),
  );
}

/** Lends `work` one connection, outside any transaction, on which tables can safely be dropped and rebuilt. */
export function changeSchema<Tables, Result>(
  database: Kysely<Tables>,
  kind: DatabaseKind,
  work: (connection: Kysely<Tables>) => Promise<Result>,
): Promise<Result> {
  const [prepare, restore] = {
    sqlite: [
      // SQLite ignores the first pragma inside a transaction, so it has to come before. Without the second, no table that
      // a user's own view reads can be dropped and rebuilt.
      ['pragma foreign_keys = off', 'pragma legacy_alter_table = on'],
      ['pragma legacy_alter_table = off', 'pragma foreign_keys = on'],
    ],
    // Several desktops may share one server; the second must not run a step that the first is running.
    postgres: [[`select pg_advisory_lock(${postgresLockKey})`], [`select pg_advisory_unlock(${postgresLockKey})`]],
  }[kind];

  return database.connection().execute(async (connection) => {
    const send = async (statements: string[]) => {
      for (const statement of statements) await sql.raw(statement).execute(connection);
    };
    await send(prepare);
    try {
      return await work(connection);
    } finally {
      await send(restore);
    }
  });
}

export function queryRunnerOn<Tables>(connection: Kysely<Tables>): QueryRunner {
  return { query: (statement) => sql.raw(statement).execute(connection) };
}

export async function tableNames<Tables>(database: Kysely<Tables>, kind: DatabaseKind): Promise<string[]> {
  const { rows } = await {
    sqlite: sql<{ name: string }>`select name from sqlite_master where type = 'table' and name not glob 'sqlite_*'`,
    postgres: sql<{ name: string }>`select tablename as name from pg_tables where schemaname = current_schema()`,
  }[kind].execute(database);
  return rows.map(({ name }) => name);
}

async function recordedNames<Tables>(connection: Kysely<Tables>, kind: DatabaseKind): Promise<Set<string>> {
  // PostgreSQL wants the right to create tables even for "if not exists", and not every account on a server has it.
  if (!(await tableNames(connection, kind)).includes('migrations')) {
    const key = sql.raw(kind === 'sqlite' ? 'integer primary key autoincrement' : 'serial primary key');
    await sql`create table "migrations"
      ("id" ${key} not null, "timestamp" bigint not null, "name" varchar not null)`.execute(connection);
  }
  const { rows } = await sql<{ name: string }>`select "name" from "migrations"`.execute(connection);
  return new Set(rows.map(({ name }) => name));
}

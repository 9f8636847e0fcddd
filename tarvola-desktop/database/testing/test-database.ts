/*
 * Provides migrated databases for tests by copying a template instead of migrating each time. For
 * SQLite the template is the bytes of an in-memory database, kept per process; for PostgreSQL it
 * is a database on the shared test server, guarded by an advisory lock. `openTestDatabase` puts
 * the SQLite copy in place for both kinds, and for PostgreSQL then sets a database of its own.
 */
import { randomUUID } from 'node:crypto';
import { writeFile } from 'node:fs/promises';
import pg from 'pg';
import { runMigrations } from '#desktop/migrations/runner';
import type { DatabaseKind } from '#desktop/migrations/schema/dialect';
import { postgresServer } from '#desktop/migrations/testing/postgres';
import type { TestHome } from '#desktop/support/testing/test-home';
import { LibService } from '../lib.service';
import type { PostgresConnection } from '../source/database-connection';
import { openPostgres } from '../source/open-postgres';
import { openSqlite } from '../source/open-sqlite';

export const databaseKinds: readonly DatabaseKind[] = ['sqlite', 'postgres'];

const TEMPLATE = 'migrated_template';
/**
 * Holds the promise and not the bytes, so calls that overlap share one migration run.
 */
let sqliteTemplate: Promise<Buffer> | undefined;

/**
 * Starts the database layer in a test home on an empty, migrated database. The migrations run once; every further
 * database is a copy. Returns the function that closes and removes it.
 */
export async function openTestDatabase(home: TestHome, kind: DatabaseKind = 'sqlite'): Promise<() => Promise<void>> {
  sqliteTemplate ??= migratedSqlite();
  await writeFile(home.config.db.sqlitePath, await sqliteTemplate);
  await LibService.set(home.config);
  if (kind === 'sqlite') {
    return () => LibService.close();
  }
  const connection = await createMigratedPostgres();
  await LibService.setPostgres(connection);
  return async () => {
    // The source closes its connections before the database is dropped; `force` ends any that
    // remain.
    await LibService.close();
    await administer((client) => client.query(`drop database ${connection.database} with (force)`));
  };
}

/** A new database on the test server with the current schema. */
export async function createMigratedPostgres(): Promise<PostgresConnection> {
  const { user: username, ...server } = await postgresServer();
  // The name goes unquoted into the statements, where the dashes of a UUID would be a syntax
  // error.
  const database = `test_${randomUUID().replaceAll('-', '')}`;
  await administer(async (client) => {
    // All workers share the server; the first to take the lock builds the template.
    await client.query('select pg_advisory_lock(1)');
    const found = await client.query('select 1 from pg_database where datname = $1', [TEMPLATE]);
    if (found.rowCount === 0) {
      // Built under the random name and renamed last, so the template's name never stands for a
      // half-migrated database.
      await client.query(`create database ${database} template template0`);
      const source = await openPostgres({ ...server, username, database });
      // PostgreSQL does not rename a database that others are connected to, so the source has to
      // be closed by then, even after a failure.
      await runMigrations(source.db, 'postgres').finally(() => source.close());
      await client.query(`alter database ${database} rename to ${TEMPLATE}`);
    }
    await client.query('select pg_advisory_unlock(1)');
    await client.query(`create database ${database} template ${TEMPLATE}`);
  });
  return { ...server, username, database };
}

export async function administer(work: (client: pg.Client) => Promise<unknown>): Promise<void> {
  // Connects to `postgres`, because a database can be neither dropped nor renamed over a
  // connection to itself.
  const client = new pg.Client({ ...(await postgresServer()), database: 'postgres' });
  await client.connect();
  await work(client).finally(() => client.end());
}

async function migratedSqlite(): Promise<Buffer> {
  const source = openSqlite(':memory:');
  await runMigrations(source.db, 'sqlite');
  // An in-memory database vanishes with its connection, so its bytes are taken before the close.
  const bytes = source.native!.serialize();
  await source.close();
  return bytes;
}

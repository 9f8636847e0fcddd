import BetterSqlite from 'better-sqlite3';
import { Kysely, PostgresDialect, sql, SqliteDialect } from 'kysely';
import pg from 'pg';
import { onTestFinished } from 'vitest';
import type { Migration } from '../migration';
import { MigrationService } from '../migration.service';
import { changeSchema, queryRunnerOn, runMigrations } from '../runner';
import type { DatabaseKind } from '../schema/dialect';
import { createPostgresDatabase } from './postgres';

export type Row = Record<string, unknown>;

export const databaseKinds: DatabaseKind[] = ['sqlite', 'postgres'];

/** A bare database without row classes, for looking at the schema at any point of its history. */
export class TestDatabase {
  private constructor(
    readonly kind: DatabaseKind,
    readonly kysely: Kysely<unknown>,
  ) {}

  /** Empty, and closed when the running test ends. */
  static async open(kind: DatabaseKind): Promise<TestDatabase> {
    const dialect =
      kind === 'sqlite' ? new SqliteDialect({ database: new BetterSqlite(':memory:') }) : await newPostgres();
    const kysely = new Kysely<unknown>({ dialect });
    onTestFinished(() => kysely.destroy());
    return new TestDatabase(kind, kysely);
  }

  /** Runs the series, or its steps up to and including the first whose name starts with `lastStep`. */
  migrate(lastStep?: string): Promise<string[]> {
    const series = MigrationService.get(this.kind);
    const end = lastStep ? series.findIndex(({ name }) => name.startsWith(lastStep)) + 1 : series.length;
    return runMigrations(this.kysely, this.kind, { migrations: series.slice(0, end) });
  }

  /** Runs one direction of a step without recording it. */
  apply(migration: Migration, direction: 'up' | 'down'): Promise<void> {
    return changeSchema(this.kysely, this.kind, (connection) =>
      connection.transaction().execute((transaction) => migration[direction](queryRunnerOn(transaction))),
    );
  }

  async query<Result = Row>(statement: string): Promise<Result[]> {
    return (await sql.raw<Result>(statement).execute(this.kysely)).rows;
  }

  async insert(table: string, ...rows: Row[]): Promise<void> {
    for (const row of rows) {
      const columns = sql.join(Object.keys(row).map((column) => sql.id(column)));
      await sql`insert into ${sql.id(table)} (${columns}) values (${sql.join(Object.values(row))})`.execute(
        this.kysely,
      );
    }
  }
}

async function newPostgres(): Promise<PostgresDialect> {
  const types = new pg.TypeOverrides();
  types.setTypeParser(pg.types.builtins.INT8, Number);
  return new PostgresDialect({ pool: new pg.Pool({ ...(await createPostgresDatabase()), types }) });
}

/*
 * Runs the real series of each kind of database against a test database and checks what the runner
 * promises: order, no repetition, steps that apply wholly or not at all, enforced foreign keys and
 * a fresh start after everything is dropped. The expected names come from the registry, so the
 * tests also fail when its order and the timestamps disagree.
 */
import { describe, expect, test } from 'vitest';
import type { Migration } from './migration';
import { MigrationService } from './migration.service';
import { dropAllTables, runMigrations, tableNames } from './runner';
import { allRows, fillEveryTable } from './testing/sample-rows';
import { storedSchema } from './testing/stored-schema';
import { databaseKinds, TestDatabase } from './testing/test-database';

/** The same step, but the database rejects whatever follows the first statement that starts with `words`. */
function failingAfter(words: string, step: Migration): Migration {
  return {
    ...step,
    up: (runner) =>
      step.up({
        async query(statement) {
          await runner.query(statement);
          if (statement.startsWith(words)) {
            // The error comes from the database itself, after a real statement has taken effect,
            // so the rollback has something to undo.
            await runner.query('select * from missing_table');
          }
        },
      }),
  };
}

describe.each(databaseKinds)('on %s', (kind) => {
  const series = MigrationService.get(kind);
  const names = series.map(({ name }) => name);

  test('pending steps run once, in the order of their timestamps', async () => {
    const database = await TestDatabase.open(kind);
    const lines: string[] = [];
    // Handed over newest first, so the expected order can only come from the runner's own sorting.
    const options = { migrations: series.toReversed(), log: (line: string) => lines.push(line) };

    expect(await runMigrations(database.kysely, kind, options)).toEqual(names);
    expect(await runMigrations(database.kysely, kind, options)).toEqual([]);

    expect(lines).toEqual([
      'Running migrations',
      `Successfully run migrations: ${names.join(', ')}`,
      'No new migrations to run',
    ]);
  });

  test('a step that fails half-way leaves no trace, and runs at the next start', async () => {
    const database = await TestDatabase.open(kind);
    const { length: done } = await database.migrate('RemovedUiConfigFromParameter');
    await fillEveryTable(database);
    const state = async () => [await storedSchema(database), await allRows(database)];
    const before = await state();
    // The words have to begin a statement of this very step. Otherwise nothing fails, and the
    // expected rejection never comes.
    const broken = failingAfter(kind === 'sqlite' ? 'DROP TABLE' : 'ALTER TABLE', series[done]);

    await expect(runMigrations(database.kysely, kind, { migrations: series.with(done, broken) })).rejects.toThrow(
      'missing_table',
    );

    expect(await state()).toEqual(before);
    // The runner turns SQLite's foreign keys off for the run, so this shows that they come back
    // after a failure too.
    await expect(database.query('delete from item_entity')).rejects.toThrow(/foreign key/i);
    expect(await database.migrate()).toEqual(names.slice(done));
  });

  test('two starts at the same time share the steps out without repeating one', async () => {
    const database = await TestDatabase.open(kind);

    const runs = await Promise.all([database.migrate(), database.migrate()]);

    // On PostgreSQL the second start reads the recorded names only once it holds the lock. It then
    // finds nothing pending and returns an empty list.
    expect(runs.flat()).toEqual(names);
  });

  test('foreign keys are enforced after a run, and memberships go with their group', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate();
    await fillEveryTable(database);

    await expect(database.query('delete from collar_entity')).rejects.toThrow(/foreign key/i);
    await database.query('delete from collar_group_entity');
    expect(await database.query('select * from collar_group_entity_members_collar_entity')).toEqual([]);
  });

  test('dropping all tables lets the series start again', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate();
    await fillEveryTable(database);

    await dropAllTables(database.kysely, kind);

    // This includes the `migrations` table. If it stayed, the next run would take every step for
    // done and create nothing.
    expect(await tableNames(database.kysely, kind)).toEqual([]);
    expect(await database.migrate()).toEqual(names);
  });
});

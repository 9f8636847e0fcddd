/*
 * Checks the row classes against the database that the migrations really build, once for each kind
 * of database. The classes are found by importing the entity files, so a new one is covered
 * without being listed here. The first test compares columns, kinds and keys; the second needs no
 * database and checks the columns that an upsert would overwrite.
 */
import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { storedSchema } from '#desktop/migrations/testing/stored-schema';
import { databaseKinds, TestDatabase } from '#desktop/migrations/testing/test-database';
import type { RowClass } from '../schema/row-class';
import { type ColumnKind, declarationsOf, tableOf } from '../schema/table';

/**
 * The databases name their types differently, so both sides are reduced to the kinds that a column
 * declares. A type that is not listed becomes undefined and matches no declared kind.
 */
const KINDS: Record<string, ColumnKind> = {
  varchar: 'text',
  'character varying': 'text',
  text: 'text',
  integer: 'integer',
  bigint: 'integer',
  real: 'real',
  'double precision': 'real',
  boolean: 'boolean',
  blob: 'binary',
  bytea: 'binary',
};

/** Every class of this folder that names a table. */
async function rowClasses(): Promise<RowClass[]> {
  const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' });
  const classes: RowClass[] = [];
  for (const file of files.filter((name) => name.endsWith('.entity.ts'))) {
    const exported: Record<string, RowClass> = await import(`${import.meta.dirname}/${file}`);
    // Exported constants and arrow functions have no prototype, and abstract base classes name no
    // table, so both drop out.
    classes.push(
      ...Object.values(exported).filter(({ prototype }) => prototype && declarationsOf(prototype).tableName),
    );
  }
  return classes;
}

test.each(databaseKinds)('the row classes describe the migrated tables of %s', async (kind) => {
  const database = await TestDatabase.open(kind);
  await database.migrate();
  const schema = await storedSchema(database);
  // Firmware images have one table per kind of database; the one that belongs to the other kind is
  // skipped.
  const otherImageTable = kind === 'sqlite' ? 'firmware_binary_postgres_entity' : 'firmware_binary_entity';
  const tables = (await rowClasses())
    .filter((rowClass) => (kind === 'postgres' ? !rowClass.isSqliteOnly?.() : !rowClass.name.includes('Postgres')))
    .map(tableOf)
    .filter(({ name }) => name !== otherImageTable);
  // If the search found no classes, the loop below would pass without checking anything.
  expect(tables.length).toBeGreaterThan(45);

  for (const table of tables) {
    const { columns, definition } = schema[table.name];
    // SQLite keeps a fraction in a column that is declared as a whole number.
    const keepsFractions = (name: string) => kind === 'sqlite' && table.has(name) && table.column(name).kind === 'real';
    const stored = columns.map(({ name, type }) => [
      name,
      type === 'integer' && keepsFractions(name) ? 'real' : KINDS[type],
    ]);
    const declared = table.columns.map(({ name, kind }) => [name, kind]);
    // Comparing objects ignores the order of the columns, and soft expectations let the remaining
    // tables be checked after a mismatch.
    expect.soft(Object.fromEntries(declared), table.name).toEqual(Object.fromEntries(stored));

    const keyLine = definition.find((line) => line.includes('PRIMARY KEY')) ?? '';
    // A line with PRIMARY KEY ("a", "b") yields a and b; a key declared on its column yields the
    // first word of that line, the column's name.
    const keys = (/PRIMARY KEY \((.*)\)/.exec(keyLine)?.[1] ?? keyLine.split(' ')[0]).match(/\w+/g);
    // The upload queue is never upserted, so its classes name no key.
    if (!table.name.endsWith('_upload_entity')) {
      expect.soft(table.primaryKeys.toSorted(), `key of ${table.name}`).toEqual(keys?.toSorted());
    }
  }
});

test('an upsert overwrites only columns that exist, and never the key', async () => {
  for (const rowClass of await rowClasses()) {
    const table = tableOf(rowClass);
    // A class without syncColumns has no strays and passes.
    const strays = rowClass.syncColumns?.().filter((name) => !table.has(name) || table.primaryKeys.includes(name));
    expect.soft(strays ?? [], rowClass.name).toEqual([]);
  }
});

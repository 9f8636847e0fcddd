/*
 * Runs the migration series for both kinds of database and checks the resulting schemas, names,
 * rows and views. Most tests open a `TestDatabase`, migrate it to a named step or to the end, and
 * compare what they read back with a snapshot, a hash or an earlier reading. The `describe.each`
 * block repeats its tests for each kind. The first test is for PostgreSQL alone, since it depends
 * on roles, and the second reads the registry without opening a database.
 */
import { createHash, randomUUID } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { timestampOf } from './migration';
import { MigrationService } from './migration.service';
import { tarvolaMigration } from './registry';
import { runMigrations } from './runner';
import { allRows, fillEveryTable } from './testing/sample-rows';
import { type StoredSchema, storedSchema } from './testing/stored-schema';
import { databaseKinds, type Row, TestDatabase } from './testing/test-database';

test("a colleague's PostgreSQL view delays only the columns that it reads, until it is dropped", async () => {
  const database = await TestDatabase.open('postgres');
  // Roles belong to the whole PostgreSQL server, not to one database, so the random suffix keeps
  // them from clashing with those of another run.
  const [owner, colleague] = ['owner', 'colleague'].map((role) => `${role}_${randomUUID().slice(0, 8)}`);
  for (const role of [owner, colleague]) {
    await database.query(`create role ${role}`);
    // From PostgreSQL 15 on, ordinary roles may not create anything in the public schema by
    // default.
    await database.query(`grant create on schema public to ${role}`);
  }
  // `set role` lasts until the next one on the same connection. The test relies on this: the calls
  // that follow `as(...)` act as that role.
  const as = async (role: string, ...statements: string[]) => {
    for (const statement of [`set role ${role}`, ...statements]) await database.query(statement);
  };
  await as(owner);
  await database.migrate('CalibrationFixes');
  await as(owner, `grant select on all tables in schema public to ${colleague}`);
  // The views belong to the colleague, not to the owner of the tables. `deaths` reads a column
  // that is still to be widened and `tracks` does not, so only `deaths` should hold anything up.
  await as(
    colleague,
    'create view tracks as select "startDate" from deployment_entity',
    'create view deaths as select "idDevice" from mortality_entity',
  );
  const store = (idDevice: number) =>
    database.insert('mortality_entity', { composite: `${idDevice}`, idDevice, originCode: 'C' });

  await as(owner);
  const lines: string[] = [];
  await runMigrations(database.kysely, 'postgres', { log: (line) => lines.push(line) });
  expect(lines).toContainEqual(expect.stringContaining(`must be dropped first: deaths of ${colleague}`));
  await store(1);
  // 2 ** 40 is far above 2147483647, the largest integer, so the refusal shows that the column
  // still has its earlier type.
  await expect(store(2 ** 40)).rejects.toThrow('out of range');
  await as(colleague);
  // While the view exists, a further run must end without an error and with nothing to report,
  // even for a role that does not own the tables.
  expect(await database.migrate()).toEqual([]);

  await as(colleague, 'drop view deaths');
  await as(owner);
  // With the view gone, one entry comes back, and the value refused above can now be stored.
  expect(await database.migrate()).toHaveLength(1);
  await store(2 ** 40);
  await as(colleague, 'select * from tracks');
});

test('the registry holds the PostgreSQL steps and then the SQLite steps, each series oldest first', () => {
  const series = [MigrationService.get('postgres'), MigrationService.get('sqlite')];

  expect(series.flat()).toEqual(tarvolaMigration);
  for (const timestamps of series.map((steps) => steps.map(timestampOf))) {
    // The set drops duplicates before sorting, so equal timestamps fail as well: [1, 2, 2] would
    // be compared with [1, 2].
    expect(timestamps).toEqual([...new Set(timestamps)].toSorted((a, b) => a - b));
  }
});

describe.each(databaseKinds)('the %s series', (kind) => {
  test('starts with 74 tables, 39 indexes, 24 unique constraints and 70 foreign keys', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate('Initial');

    const tables = Object.values(await storedSchema(database));
    const count = (words: string) =>
      tables.flatMap(({ definition }) => definition).filter((line) => line.includes(words)).length;
    expect([tables.length, count('CREATE INDEX'), count('UNIQUE'), count('FOREIGN KEY')]).toEqual([74, 39, 24, 70]);
  });

  // Installed databases depend on every name in this file. A new step adds lines; anything else is a mistake.
  test('records the released names and ends in the released schema', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate();

    const record = await database.query<{ name: string }>('select name from migrations order by id');
    const tables = Object.entries(await storedSchema(database)).map(([name, { definition }]) =>
      [name, ...definition].join('\n  '),
    );
    const text = [record.map(({ name }) => name).join('\n'), ...tables].join('\n\n');
    await expect(`${text}\n`).toMatchFileSnapshot(`./${kind}/current-schema.txt`);
  });

  test.each(['Initial', undefined])('names its constraints by their hash (last step: %s)', async (lastStep) => {
    const database = await TestDatabase.open(kind);
    await database.migrate(lastStep);

    // The pattern takes a quoted name with one of the four prefixes and the first bracketed list
    // after it. In a foreign key that is the table's own column, not the referenced one.
    const named = Object.entries(await storedSchema(database)).flatMap(([table, { definition }]) =>
      [...definition.join('\n').matchAll(/"(((?:PK|FK|REL|IDX)_)\w+)"[^(]*\(([^)]+)\)/g)].map(
        ([, name, prefix, list]) => {
          const columns = list.replaceAll('"', '').split(', ').toSorted();
          const digest = createHash('sha1')
            .update([table, ...columns].join('_'))
            .digest('hex');
          // The cut at 30 leaves 27 hash digits after `FK_` and 26 after `REL_`.
          return { name, expected: `${prefix}${digest}`.slice(0, 30) };
        },
      ),
    );
    // Guards against a pattern that matches nothing, which would let the next check pass on an
    // empty list.
    expect(named.length).toBeGreaterThanOrEqual(100);
    expect(named.filter(({ name, expected }) => name !== expected)).toEqual([]);
  });

  test('takes each step back to the earlier columns, and comes up to the same schema again', async () => {
    const database = await TestDatabase.open(kind);
    const series = MigrationService.get(kind);
    // PostgreSQL puts a restored column last, and lets it be NULL.
    const comparable = (schema: StoredSchema) =>
      Object.entries(schema)
        .filter(([name]) => name !== 'desktop_preferences_entity')
        .map(([name, { definition }]) =>
          kind === 'sqlite'
            ? [name, definition]
            : [
                name,
                definition
                  .filter((line) => !line.includes('refineCount'))
                  .map((line) => line.replace(/(?<=resultJson.*) NOT NULL/, ''))
                  .toSorted(),
              ],
        );

    const schemaBefore = new Map<string, StoredSchema>();
    for (const step of series) {
      // Taken before the step runs, so it is the state that the step's way back has to reach.
      schemaBefore.set(step.name, await storedSchema(database));
      await database.apply(step, 'up');
    }
    const current = await storedSchema(database);

    for (const step of series.toReversed()) {
      await database.apply(step, 'down');
      const restored = await storedSchema(database);
      const earlier = schemaBefore.get(step.name) ?? {};
      // Compares the table names in full, including the table that `comparable` leaves out.
      expect(Object.keys(restored), step.name).toEqual(Object.keys(earlier));
      expect(comparable(restored), step.name).toEqual(comparable(earlier));
    }
    await database.migrate();
    expect(await storedSchema(database)).toEqual(current);
  });

  test.each(['Initial', 'RemovedUiConfigFromParameter', 'AddedSoftDelete'])(
    'keeps the rows of a database that stopped at %s',
    async (lastStep) => {
      // The second database is migrated without rows and shows the schema that the upgraded one
      // must arrive at.
      const [database, fresh] = [await TestDatabase.open(kind), await TestDatabase.open(kind)];
      await database.migrate(lastStep);
      await fillEveryTable(database);
      const before = await allRows(database);

      await database.migrate();

      await fresh.migrate();
      const schema = await storedSchema(database);
      expect(schema).toEqual(await storedSchema(fresh));
      // An expected row is the old row with the deliberate changes laid over it, cut down to the
      // current columns. A dropped column disappears, and a new one is NULL unless
      // `changedOnPurpose` gives it a value.
      const expected = Object.entries(schema).map(([table, { columns }]) => {
        const upgraded = (row: Row) => {
          const values = { ...row, ...changedOnPurpose(table, row) };
          return Object.fromEntries(columns.map(({ name }) => [name, values[name] ?? null]));
        };
        // In SQLite, rows with a `resultJson` column are not expected to survive the upgrade.
        const kept = (before[table] ?? []).filter((row) => !(kind === 'sqlite' && 'resultJson' in row));
        return [table, kept.map(upgraded)];
      });
      expect(await allRows(database)).toEqual(Object.fromEntries(expected));
      if (kind === 'sqlite') {
        expect(await database.query('pragma foreign_key_check')).toEqual([]);
      }
    },
  );

  // Recognises a row mostly by columns of the earlier schema, so a case applies only if the
  // starting step still had them. The first match wins.
  function changedOnPurpose(table: string, row: Row): Row {
    if ('shareAnimalWithDeployedCollarUsers' in row) {
      return { queryFlag: row['shareAnimalWithDeployedCollarUsers'] };
    }
    if ('scanned' in row) {
      return { scanTimestamp: kind === 'sqlite' ? row['scanned'] : null };
    }
    if ('parsedDefaultValue' in row && kind === 'postgres') {
      return { defaultValue: null };
    }
    // An early step drops this flag; a later one adds a new column of the same name.
    if ('binaryUploadDate' in row) {
      // Without this, the old flag's value would be expected in the new column, because values are
      // matched by name.
      return { releaseForCustomer: null };
    }
    if (table.endsWith('command_upload_entity')) {
      return { commandTime: row['time'] };
    }
    return table === 'motion_session_entity' ? { duration: 1000 } : {};
  }

  test('keeps the views that the user has made', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate('Initial');
    // Later steps drop some of these columns, and one comes back.
    await database.query('create view versions as select * from firmware_version_entity');
    await database.migrate('CalibrationFixes');
    await fillEveryTable(database);
    await database.query('create view worn as select * from deployment_entity');
    await database.query(
      `create ${kind === 'postgres' ? 'materialized' : ''} view weights as select id, weight from worn where id > 0`,
    );
    if (kind === 'postgres') {
      await database.query('create unique index by_id on weights (id)');
      await database.query('grant select on worn to public');
    }
    // The contents show that the views still work. For PostgreSQL the catalogue rows add kind,
    // owner and grants, which a plain drop and re-creation could lose, along with the index.
    const state = async () => [
      await database.query('select * from weights'),
      await database.query('select id from versions'),
      kind === 'postgres' &&
        (await database.query(`select relname, relkind, relowner, relacl::text from pg_class
          where relname in ('worn', 'weights', 'by_id') order by relname`)),
    ];
    const before = await state();

    await database.migrate();

    expect(await state()).toEqual(before);
  });

  test('holds decimal deployment details and the largest collar log value', async () => {
    const database = await TestDatabase.open(kind);
    await database.migrate();
    await fillEveryTable(database);
    // Fractions and a negative value, which integer columns could not hold unchanged.
    const details = { weight: 0.01, startLatitude: 52.5, startLongitude: -13.25, endLatitude: 1.1, endLongitude: 2.2 };

    await database.insert('deployment_entity', { id: 2, startDate: 0, animalId: 1, collarId: 1, ...details });
    // 0xffffffff is 4294967295, about twice what a signed 32-bit column can hold.
    await database.insert('collar_log_entity', { composite: '2', idDevice: 2, originCode: 'C', value: 0xffffffff });

    expect(await database.query('select * from deployment_entity where id = 2')).toMatchObject([details]);
    expect(await database.query('select value from collar_log_entity where "idDevice" = 2')).toEqual([
      { value: 0xffffffff },
    ]);
  });
});

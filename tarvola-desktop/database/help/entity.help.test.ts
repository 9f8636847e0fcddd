/*
 * Writes one sample row for the classes of the customer list and those they refer to, and reads it
 * back, on both databases. The values come from the column kinds, so a new entity is covered
 * without a test of its own.
 */
import { sql } from 'kysely';
import { expect, test } from 'vitest';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import type { RowClass } from '../schema/row-class';
import { type ColumnKind, hydrate, tableOf } from '../schema/table';
import { sourceOf, sources } from '../source/sources';
import { describeOnBoth } from '../testing/use-database';
import { EntityHelp } from './entity.help';

/** The fraction is exact in a 4-byte float. */
const SAMPLES: Record<ColumnKind, unknown> = {
  text: 'text',
  integer: 7,
  real: 1.5,
  boolean: false,
  binary: Buffer.from([0, 255]),
};

/** The class, after those whose ids its columns hold. */
function inOrder(rowClass: RowClass): RowClass[] {
  // Goes through the references depth first, which relies on their having no cycle. A class can
  // come up repeatedly; the `Set` in the test keeps its first place.
  return [...tableOf(rowClass).columns.flatMap(({ listedIn }) => (listedIn ? inOrder(listedIn()) : [])), rowClass];
}

describeOnBoth('row classes', (_home, kind) => {
  test('each is upserted and read back with all its columns and relations on the migrated schema', async () => {
    await sql`pragma foreign_keys = off`.execute(sources.sqlite!.db);
    for (const rowClass of new Set(EntityHelp.customer(kind).flatMap(inOrder))) {
      const { columns } = tableOf(rowClass);
      const values = Object.fromEntries(columns.map(({ name, kind }) => [name, SAMPLES[kind]]));
      const source = sourceOf(rowClass);
      await source.withConnection(async (runner) => {
        if (source.kind === 'postgres') {
          // Keeps PostgreSQL's foreign key triggers from firing. The setting belongs to one
          // session, hence `withConnection` around it and the insert.
          await sql`set session_replication_role = replica`.execute(runner);
        }
        await expect(InsertQuery.orSync(hydrate(rowClass, values)), rowClass.name).resolves.toBeUndefined();
      });
      expect(await SelectQuery.all(rowClass), rowClass.name).toContainEqual(expect.objectContaining(values));
    }
  });
});

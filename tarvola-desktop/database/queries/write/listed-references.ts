import { sql } from 'kysely';
import { fieldOf, type RowClass, setField } from '../../schema/row-class';
import { hydrate, tableOf } from '../../schema/table';
import { sourceOf } from '../../source/sources';
import { BuildQuery } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';
import { sliceWriter } from './slice-writers';

/** Those of the ids that the table holds. Hidden rows count, because others may go on referring to them. */
async function storedIds(rowClass: RowClass, ids: readonly unknown[]): Promise<Set<unknown>> {
  const condition = BuildQuery.membership(rowClass, 'id', ids);
  const statement = sql<{ id: unknown }>`select id from ${sql.id(tableOf(rowClass).name)} where ${condition}`;
  return new Set((await SelectBaseQuery.raw(rowClass, statement)).map(({ id }) => id));
}

/**
 * The cloud's records can name what its catalogue for customers lacks. Takes such references out of rows or changes, or
 * lists them as hidden where the column keeps them.
 */
export async function settleUnlistedReferences(rowClass: RowClass, rows: readonly object[]): Promise<void> {
  for (const { name, listedIn, keepsUnlisted, default: none = null } of tableOf(rowClass).columns) {
    if (!listedIn) continue;
    const catalogue = listedIn();
    const referring = rows.filter((row) => fieldOf(row, name) != null);
    const ids = new Set(referring.map((row) => fieldOf(row, name)));
    const unlisted = ids.difference(await storedIds(catalogue, [...ids]));
    if (unlisted.size === 0) continue;
    if (keepsUnlisted) {
      const hidden = Array.from(unlisted, (id) => hydrate(catalogue, { id, isDeleted: true }));
      await sliceWriter(sourceOf(catalogue), catalogue, [])(hidden);
    } else {
      for (const row of referring) if (unlisted.has(fieldOf(row, name))) setField(row, name, none);
    }
  }
}

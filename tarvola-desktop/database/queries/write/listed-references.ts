import { sql } from 'kysely';
import { fieldOf, type RowClass, setField } from '../../schema/row-class';
import { tableOf } from '../../schema/table';
import { BuildQuery } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';

/** Those of the ids that the table holds. Hidden rows count, because others may go on referring to them. */
async function storedIds(rowClass: RowClass, ids: readonly unknown[]): Promise<Set<unknown>> {
  const condition = BuildQuery.membership(rowClass, 'id', ids);
  const statement = sql<{ id: unknown }>`select id from ${sql.id(tableOf(rowClass).name)} where ${condition}`;
  return new Set((await SelectBaseQuery.raw(rowClass, statement)).map(({ id }) => id));
}

/** The cloud's records can name what its catalogue for customers lacks. Takes such references out of rows or changes. */
export async function removeUnlistedReferences(rowClass: RowClass, rows: readonly object[]): Promise<void> {
  for (const { name, listedIn, default: none = null } of tableOf(rowClass).columns) {
    if (!listedIn) continue;
    const referring = rows.filter((row) => fieldOf(row, name) != null);
    const ids = await storedIds(listedIn(), [...new Set(referring.map((row) => fieldOf(row, name)))]);
    for (const row of referring) if (!ids.has(fieldOf(row, name))) setField(row, name, none);
  }
}

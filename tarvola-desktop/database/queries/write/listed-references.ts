import { sql } from 'kysely';
import { classOf, fieldOf, type RowClass, setField } from '../../schema/row-class';
import { tableOf } from '../../schema/table';
import { BuildQuery } from '../build.query';
import { SelectBaseQuery } from '../select/select-base.query';

/** Those of the ids that the table holds. Hidden rows count, because others may go on referring to them. */
async function storedIds(rowClass: RowClass, ids: readonly unknown[]): Promise<Set<unknown>> {
  const condition = BuildQuery.membership(rowClass, 'id', ids);
  const statement = sql<{ id: unknown }>`select id from ${sql.id(tableOf(rowClass).name)} where ${condition}`;
  return new Set((await SelectBaseQuery.raw(rowClass, statement)).map(({ id }) => id));
}

/**
 * The cloud's records can name what its catalogue for customers lacks. Such a reference is taken out of the row, and a
 * row that means nothing without it is left out.
 */
export async function withListedReferences(rows: readonly object[]): Promise<readonly object[]> {
  let kept = rows;
  for (const { name, listedIn, required } of tableOf(classOf(rows[0])).columns) {
    if (!listedIn) continue;
    const ids = await storedIds(listedIn(), [...new Set(kept.map((row) => fieldOf(row, name) ?? null))]);
    const isListed = (row: object) => ids.has(fieldOf(row, name));
    if (required) kept = kept.filter(isListed);
    else for (const row of kept) if (!isListed(row)) setField(row, name, undefined);
  }
  return kept;
}

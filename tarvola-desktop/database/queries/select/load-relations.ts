import { sql } from 'kysely';
import { fieldOf, type RowClass, setField } from '../../schema/row-class';
import { hydrate, type JoinTableRelation, type RawRow, type Relation, tableOf } from '../../schema/table';
import { sourceOf } from '../../source/sources';
import { BuildQuery } from '../build.query';

interface Loaded {
  rowClass: RowClass;
  rows: readonly object[];
}

/**
 * Fills the relations that `joinColumns` names, with one statement for each relation however many rows there are.
 * Soft-deleted rows load too: a device still names the firmware that the catalogue has dropped.
 */
export async function loadRelations(rowClass: RowClass, rows: readonly object[]): Promise<void> {
  const loaded = new Map<string, Loaded>([['entity', { rowClass, rows }]]);
  for (const entry of rowClass.joinColumns?.() ?? []) {
    const [ownerName, name] = entry.includes('.') ? entry.split('.') : ['entity', entry];
    const owner = loaded.get(ownerName);
    if (!owner) {
      throw new Error(`${rowClass.name} joins ${entry} before ${ownerName}`);
    }
    const relation = tableOf(owner.rowClass).relation(name);
    loaded.set(name, { rowClass: relation.target(), rows: await loadRelation(owner, name, relation) });
  }
}

async function loadRelation(owner: Loaded, name: string, relation: Relation): Promise<object[]> {
  const ownColumn = relation.kind === 'belongsTo' ? relation.joinColumn : tableOf(owner.rowClass).key;
  const keys = [...new Set(owner.rows.map((row) => fieldOf(row, ownColumn)))].filter((key) => key !== undefined);
  const related = keys.length > 0 ? await relatedRows(relation, keys) : new Map<unknown, object[]>();
  const isList = relation.kind !== 'belongsTo';
  for (const row of owner.rows) {
    const found = related.get(fieldOf(row, ownColumn)) ?? [];
    setField(row, name, isList ? found : found[0]);
  }
  return [...related.values()].flat();
}

/** The rows on the far side of a relation, under the key of the row on the near side. */
export async function relatedRows(relation: Relation, keys: readonly unknown[]): Promise<Map<unknown, object[]>> {
  const rowClass = relation.target();
  const target = tableOf(rowClass);
  const [link, from] =
    relation.kind === 'belongsTo'
      ? [target.key, sql.id(target.name)]
      : [relation.ownColumn, throughJoinTable(relation)];
  const { rows } = await sql<RawRow>`select * from ${from} where ${BuildQuery.membership(rowClass, link, keys)}
    order by ${sql.join(target.primaryKeys.map((key) => sql.id(key)))}`.execute(sourceOf(rowClass).db);
  const groups = Map.groupBy(rows, (raw) => raw[link]);
  return new Map([...groups].map(([key, group]) => [key, group.map((raw) => hydrate(rowClass, raw))]));
}

function throughJoinTable({ target, table, targetColumn }: JoinTableRelation) {
  const { name, key } = tableOf(target());
  return sql`${sql.id(name)} join ${sql.id(table)} on ${sql.id(targetColumn)} = ${sql.id(key)}`;
}

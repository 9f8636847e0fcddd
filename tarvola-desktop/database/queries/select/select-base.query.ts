import { type RawBuilder, sql } from 'kysely';
import type { KeyPair, RowClass, RowOf } from '../../schema/row-class';
import { hydrate, type RawRow, tableOf } from '../../schema/table';
import { sourceOf } from '../../source/sources';
import { BuildQuery, type Condition } from '../build.query';
import { loadRelations } from './load-relations';

export interface SelectOptions {
  /** Leaves the class's relations unloaded. */
  noJoins?: boolean;
  /** Columns to sort by, ascending. */
  orderBy?: readonly string[];
  limit?: number;
}

export interface KeyOptions extends SelectOptions {
  /** Any pair may match, instead of all. */
  anyKey?: boolean;
  notIn?: boolean;
}

/** Gives every row select its relations and its soft-delete filter. */
export class SelectBaseQuery {
  /** The `from` and `where` clauses for the live rows that meet all conditions. */
  static from(rowClass: RowClass, conditions: readonly Condition[] = []): RawBuilder<unknown> {
    const table = tableOf(rowClass);
    const isLive = table.has('isDeleted')
      ? BuildQuery.orBracket(BuildQuery.where('isDeleted', '=', false), BuildQuery.isNull('isDeleted'))
      : undefined;
    return sql`from ${sql.id(table.name)} as entity ${BuildQuery.andWheres([isLive, ...conditions])}`;
  }

  /** A select list; all columns when none is named. */
  static columns(names?: readonly string[]): RawBuilder<unknown> {
    return names?.length ? sql.join(names.map((name) => sql.id(name))) : sql`*`;
  }

  /** Runs a statement on the database that serves the class. */
  static async raw<Row = RawRow>(rowClass: RowClass, statement: RawBuilder<Row>): Promise<Row[]> {
    return (await statement.execute(sourceOf(rowClass).db)).rows;
  }

  static async byWheres<Class extends RowClass>(
    rowClass: Class,
    conditions: readonly Condition[],
    { noJoins, orderBy, limit }: SelectOptions = {},
  ): Promise<RowOf<Class>[]> {
    const statement = sql<RawRow>`select * ${SelectBaseQuery.from(rowClass, conditions)}
      ${orderBy?.length ? sql`order by ${SelectBaseQuery.columns(orderBy)}` : sql``}
      ${limit === undefined ? sql`` : sql`limit ${limit}`}`;
    const read = async () => (await SelectBaseQuery.raw(rowClass, statement)).map((raw) => hydrate(rowClass, raw));
    if (noJoins || !rowClass.joinColumns?.().length) {
      return read();
    }
    return sourceOf(rowClass).snapshot(async () => {
      const rows = await read();
      await loadRelations(rowClass, rows);
      return rows;
    });
  }

  static async keyValuesMany<Class extends RowClass>(
    rowClass: Class,
    pairs: readonly KeyPair[],
    options: KeyOptions = {},
  ): Promise<RowOf<Class>[]> {
    const condition = BuildQuery.keyValues(rowClass, pairs, options.anyKey ? 'OR' : 'AND', options.notIn);
    return SelectBaseQuery.byWheres(rowClass, [condition], options);
  }

  static async keyValuesOne<Class extends RowClass>(
    rowClass: Class,
    pairs: readonly KeyPair[],
    options: KeyOptions = {},
  ): Promise<RowOf<Class> | undefined> {
    return (await SelectBaseQuery.keyValuesMany(rowClass, pairs, { ...options, limit: 1 }))[0];
  }

  static async keyValuesCount(rowClass: RowClass, pairs: readonly KeyPair[]): Promise<number> {
    const from = SelectBaseQuery.from(rowClass, [BuildQuery.keyValues(rowClass, pairs)]);
    const [{ count }] = await SelectBaseQuery.raw(rowClass, sql<{ count: number }>`select count(*) as count ${from}`);
    return count;
  }
}

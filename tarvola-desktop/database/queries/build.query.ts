import { type RawBuilder, sql } from 'kysely';
import { type KeyPair, type KeyValue, type OneOrMany, type RowClass, toList } from '../schema/row-class';
import { tableOf, toStored } from '../schema/table';
import { sourceOf } from '../source/sources';

/** A test on the rows of one table. An absent condition restricts nothing. */
export type Condition = RawBuilder<boolean> | undefined;

export type Comparison = '=' | '<' | '<=' | '>' | '>=';

export type Joiner = 'AND' | 'OR';

/** Longer lists travel as one parameter, so that no list meets the databases' limit on parameters. */
const LONGEST_SPELLED_LIST = 200;

/** Makes the conditions of all statements. Every value is bound; none is written into the statement's text. */
export class BuildQuery {
  static where(column: string, comparison: Comparison, value: KeyValue | null | undefined): Condition {
    if (value == null) {
      return undefined;
    }
    return sql`${sql.id(column)} ${sql.raw(comparison)} ${typeof value === 'boolean' ? Number(value) : value}`;
  }

  static isNull(column: string): RawBuilder<boolean> {
    return sql`${sql.id(column)} is null`;
  }

  static whereList(...triples: [string, Comparison, KeyValue | null | undefined][]): Condition[] {
    return triples.map((triple) => BuildQuery.where(...triple));
  }

  /** Tests a column of the class, or with a key `relation.column` a column of any related row. */
  static keyInArray(
    rowClass: RowClass,
    key: string,
    values: OneOrMany<KeyValue> | null | undefined,
    notIn = false,
  ): Condition {
    if (values == null) {
      return undefined;
    }
    const [first, second] = key
      .replaceAll('"', '')
      .replace(/^entity\./, '')
      .split('.');
    if (second !== undefined) {
      return BuildQuery.related(rowClass, first, [second, values], notIn);
    }
    const { kind } = tableOf(rowClass).column(first);
    // A key is compared as it is: rounding would let it match another row.
    const stored = toList(values).map((value) => toStored(kind === 'integer' ? 'real' : kind, value));
    return BuildQuery.membership(rowClass, first, stored, notIn);
  }

  /** Tests any column in the database that serves the class, such as one of a join table. */
  static membership(
    rowClass: RowClass,
    columnName: string,
    values: readonly unknown[],
    notIn = false,
  ): RawBuilder<boolean> {
    const column = sql.id(columnName);
    if (values.length === 0) {
      return notIn ? sql`1 = 1` : sql`1 = 0`;
    }
    if (values.length === 1) {
      return notIn ? sql`${column} <> ${values[0]}` : sql`${column} = ${values[0]}`;
    }
    const operator = notIn ? sql`not in` : sql`in`;
    if (values.length <= LONGEST_SPELLED_LIST) {
      return sql`${column} ${operator} (${sql.join(values)})`;
    }
    if (sourceOf(rowClass).kind === 'sqlite') {
      return sql`${column} ${operator} (select value from json_each(${JSON.stringify(values)}))`;
    }
    return notIn ? sql`${column} <> all(${values})` : sql`${column} = any(${values})`;
  }

  static keyValues(rowClass: RowClass, pairs: readonly KeyPair[], joiner: Joiner = 'AND', notIn = false): Condition {
    const conditions = pairs.map(([key, values]) => BuildQuery.keyInArray(rowClass, key, values, notIn));
    return BuildQuery.wheres(conditions, joiner);
  }

  static wheres(conditions: readonly Condition[], joiner: Joiner = 'AND'): Condition {
    const present = conditions.filter((condition) => condition !== undefined);
    return present.length > 1 ? sql`(${sql.join(present, sql.raw(` ${joiner} `))})` : present[0];
  }

  static andBracket(...conditions: Condition[]): Condition {
    return BuildQuery.wheres(conditions, 'AND');
  }

  static orBracket(...conditions: Condition[]): Condition {
    return BuildQuery.wheres(conditions, 'OR');
  }

  /** The `where` clause in which all conditions hold; nothing when none is present. */
  static andWheres(conditions: readonly Condition[]): RawBuilder<unknown> {
    const condition = BuildQuery.wheres(conditions);
    return condition ? sql`where ${condition}` : sql``;
  }

  static unionAll<Row>(selects: readonly RawBuilder<Row>[]): RawBuilder<Row> {
    return selects.length === 1 ? selects[0] : sql`${sql.join(selects, sql` union all `)}`;
  }

  private static related(rowClass: RowClass, name: string, pair: KeyPair, notIn: boolean): Condition {
    const table = tableOf(rowClass);
    const relation = table.relation(name);
    const target = tableOf(relation.target());
    const where = BuildQuery.andWheres([BuildQuery.keyInArray(relation.target(), ...pair, notIn)]);
    const matching = sql`(select ${sql.id(target.key)} from ${sql.id(target.name)} ${where})`;
    if (relation.kind === 'belongsTo') {
      return sql`${sql.id(relation.joinColumn)} in ${matching}`;
    }
    return sql`${sql.id(table.key)} in (select ${sql.id(relation.ownColumn)} from ${sql.id(relation.table)}
      where ${sql.id(relation.targetColumn)} in ${matching})`;
  }
}

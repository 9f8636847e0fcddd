/*
 * Builds and runs the delete statements for the rows of one table. The key-based methods turn
 * their pairs into one condition through `remove`, and `wheres` executes the statement on the
 * database that serves the class. An empty list of values matches no row, but a pair whose values
 * are null or undefined adds no condition at all. When no condition is left, the statement has no
 * `where` clause and empties the table.
 */
import { sql } from 'kysely';
import type { ColumnName, IdClass, KeyPair, KeyPairOf, OwnedClass, RowClass } from '../schema/row-class';
import { tableOf } from '../schema/table';
import { sourceOf } from '../source/sources';
import { BuildQuery, type Condition, type Joiner } from './build.query';
import { idPair, type Ids, ownPair } from './pairs';

/** Removes rows for good, soft-deleted ones included. */
export class DeleteRowsQuery {
  static async wheres(rowClass: RowClass, ...conditions: Condition[]): Promise<void> {
    const statement = sql`delete from ${sql.id(tableOf(rowClass).name)} ${BuildQuery.andWheres(conditions)}`;
    await statement.execute(sourceOf(rowClass).db);
  }

  static all(rowClass: RowClass): Promise<void> {
    return DeleteRowsQuery.wheres(rowClass);
  }

  static byKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]): Promise<void> {
    return remove(rowClass, pairs);
  }

  /**
   * One matching pair is enough here, whereas `byKey` needs them all. An empty list adds a test
   * that fails for each row, so the other pairs decide.
   */
  static byAnyKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]): Promise<void> {
    return remove(rowClass, pairs, 'OR');
  }

  /**
   * Each pair is negated and then joined with AND, so a row survives as soon as one pair matches
   * it. An empty list excludes nothing and lets its pair delete each row. Rows with null in a
   * tested column also survive, because SQL does not count `null <> 5` as true.
   */
  static allButKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]): Promise<void> {
    return remove(rowClass, pairs, 'AND', true);
  }

  static allButIds(rowClass: IdClass, ids: Ids): Promise<void> {
    return remove(rowClass, [idPair(ids)], 'AND', true);
  }

  static byId(rowClass: IdClass, ids: Ids): Promise<void> {
    return remove(rowClass, [idPair(ids)]);
  }

  static own(rowClass: OwnedClass): Promise<void> {
    return remove(rowClass, [ownPair()]);
  }

  static ownById(rowClass: OwnedClass & IdClass, ids: Ids): Promise<void> {
    return remove(rowClass, [ownPair(), idPair(ids)]);
  }

  static ownByKey<Class extends OwnedClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]): Promise<void> {
    return remove(rowClass, [ownPair(), ...pairs]);
  }

  static byNullKey<Class extends RowClass>(rowClass: Class, column: ColumnName<Class>): Promise<void> {
    return DeleteRowsQuery.wheres(rowClass, BuildQuery.isNull(column));
  }
}

async function remove(rowClass: RowClass, pairs: readonly KeyPair[], joiner?: Joiner, notIn?: boolean): Promise<void> {
  await DeleteRowsQuery.wheres(rowClass, BuildQuery.keyValues(rowClass, pairs, joiner, notIn));
}

/*
 * Turns partial rows into update statements. The methods express which rows are meant as key
 * pairs, by id, by owner or by other columns, and hand them through `update` to `wheres`, which
 * builds and runs the statement. Methods that take a transfer record first let the row class
 * translate it into changes.
 */
import { sql } from 'kysely';
import {
  type ChangeSet,
  classOf,
  fieldOf,
  type IdClass,
  type KeyPair,
  type KeyPairOf,
  type OneOrMany,
  type OwnedClass,
  type RowClass,
  type RowOf,
  toList,
} from '../schema/row-class';
import { tableOf, toStored } from '../schema/table';
import { sourceOf } from '../source/sources';
import { BuildQuery, type Condition } from './build.query';
import { idPair, type Ids, ownPair } from './pairs';
import { settleUnlistedReferences } from './write/listed-references';

interface Updatable<Dto> {
  updateFromDto(dto: Dto): object;
}

/** Changes columns of stored rows, soft-deleted ones included. */
export class UpdateRowsQuery {
  /** Fields of `changes` that are undefined or no column are passed over. */
  static async wheres(rowClass: RowClass, changes: object, conditions: readonly Condition[]): Promise<void> {
    const table = tableOf(rowClass);
    // This has to finish before the columns are read, so that the assignments reflect `changes` as
    // this step leaves them.
    await settleUnlistedReferences(rowClass, [changes]);
    const assignments = table.columns
      .filter(({ name }) => fieldOf(changes, name) !== undefined)
      .map(({ name, kind }) => sql`${sql.id(name)} = ${toStored(kind, fieldOf(changes, name))}`);
    // An update without assignments is not valid SQL, so changes with no usable field run no
    // statement.
    if (assignments.length > 0) {
      const statement = sql`update ${sql.id(table.name)} set ${sql.join(assignments)} ${BuildQuery.andWheres(conditions)}`;
      await statement.execute(sourceOf(rowClass).db);
    }
  }

  static byKey<Class extends RowClass>(
    rowClass: Class,
    changes: ChangeSet<RowOf<Class>>,
    ...pairs: KeyPairOf<Class>[]
  ): Promise<void> {
    return update(rowClass, changes, pairs);
  }

  static byId<Class extends IdClass>(rowClass: Class, changes: ChangeSet<RowOf<Class>>, ids: Ids): Promise<void> {
    return update(rowClass, changes, [idPair(ids)]);
  }

  /** Stores every field that each row carries under the row's id. */
  static async instanceById(rows: OneOrMany<{ id?: string | number }>): Promise<void> {
    for (const row of toList(rows)) {
      // The class is taken from the row itself, since the spread copy is a plain object. Clearing
      // the id keeps it out of the assignments, so it serves only as the condition. Rows are
      // stored one by one: if one fails, the earlier ones stay unless the caller has opened a
      // transaction.
      await update(classOf(row), { ...row, id: undefined }, [idPair(row.id)]);
    }
  }

  static own<Class extends OwnedClass>(rowClass: Class, changes: ChangeSet<RowOf<Class>>): Promise<void> {
    return update(rowClass, changes, [ownPair()]);
  }

  static fromDto<Dto extends { id?: string | number }>(rowClass: IdClass & Updatable<Dto>, dto: Dto): Promise<void> {
    return update(rowClass, rowClass.updateFromDto(dto), [idPair(dto.id)]);
  }

  static ownFromDto<Dto>(rowClass: OwnedClass & Updatable<Dto>, dto: Dto): Promise<void> {
    return update(rowClass, rowClass.updateFromDto(dto), [ownPair()]);
  }
}

async function update(rowClass: RowClass, changes: object, pairs: readonly KeyPair[]): Promise<void> {
  await UpdateRowsQuery.wheres(rowClass, changes, [BuildQuery.keyValues(rowClass, pairs)]);
}

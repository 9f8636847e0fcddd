import type { ColumnName, IdClass, KeyPair, KeyPairOf, OwnedClass, RowClass } from '../schema/row-class';
import { BuildQuery } from './build.query';
import { idPair, type Ids, ownPair } from './pairs';
import { SelectBaseQuery } from './select/select-base.query';
import { SelectCountQuery } from './select/select-count.query';
import { SelectIdQuery } from './select/select-id.query';

/** The entry for reading rows. They come in no particular order, with the relations of `joinColumns` loaded. */
export class SelectRowsQuery {
  static readonly id = SelectIdQuery;
  static readonly count = SelectCountQuery;

  static all<Class extends RowClass>(rowClass: Class) {
    return SelectBaseQuery.keyValuesMany(rowClass, []);
  }

  static one<Class extends RowClass>(rowClass: Class) {
    return SelectBaseQuery.keyValuesOne(rowClass, []);
  }

  static byKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, pairs);
  }

  /** `byKey` without the relations. */
  static lazyByKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, pairs, { noJoins: true });
  }

  static oneByKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesOne(rowClass, pairs);
  }

  static eitherKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, pairs, { anyKey: true });
  }

  static allButKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, pairs, { notIn: true });
  }

  static allButIds<Class extends IdClass>(rowClass: Class, ids: Ids) {
    return SelectBaseQuery.keyValuesMany(rowClass, [idPair(ids)], { notIn: true });
  }

  static byId<Class extends IdClass>(rowClass: Class, ids: Ids) {
    return SelectBaseQuery.keyValuesMany(rowClass, [idPair(ids)]);
  }

  /** `byId` without the relations. */
  static lazyById<Class extends IdClass>(rowClass: Class, ids: Ids) {
    return SelectBaseQuery.keyValuesMany(rowClass, [idPair(ids)], { noJoins: true });
  }

  static oneById<Class extends IdClass>(rowClass: Class, id: string | number) {
    return SelectBaseQuery.keyValuesOne(rowClass, [idPair(id)]);
  }

  static own<Class extends OwnedClass>(rowClass: Class) {
    return SelectBaseQuery.keyValuesOne(rowClass, [ownPair()]);
  }

  static owns<Class extends OwnedClass>(rowClass: Class) {
    return SelectBaseQuery.keyValuesMany(rowClass, [ownPair()]);
  }

  static ownById<Class extends OwnedClass & IdClass>(rowClass: Class, id: string | number) {
    return SelectBaseQuery.keyValuesOne(rowClass, [ownPair(), idPair(id)]);
  }

  static ownsById<Class extends OwnedClass & IdClass>(rowClass: Class, ids: Ids) {
    return SelectBaseQuery.keyValuesMany(rowClass, [ownPair(), idPair(ids)]);
  }

  static ownByKey<Class extends OwnedClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesOne(rowClass, [ownPair(), ...pairs]);
  }

  static ownsByKey<Class extends OwnedClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, [ownPair(), ...pairs]);
  }

  static local<Class extends RowClass<{ isLocal?: boolean }>>(rowClass: Class) {
    return SelectBaseQuery.keyValuesMany(rowClass, [['isLocal', true]]);
  }

  static byNullKey<Class extends RowClass>(rowClass: Class, column: ColumnName<Class>) {
    return SelectBaseQuery.byWheres(rowClass, [BuildQuery.isNull(column)]);
  }

  /** Keys may name a column of a relation, as in `['members.id', 12]`. The relation still loads in full. */
  static byRawKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return SelectBaseQuery.keyValuesMany(rowClass, pairs);
  }

  static oneByRawKey<Class extends RowClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return SelectBaseQuery.keyValuesOne(rowClass, pairs);
  }

  /** An id that no row of the class has, for an item made while offline. */
  static async freeId(rowClass: IdClass, above = 0): Promise<number> {
    let id = above + Math.floor(Math.random() * 1000) + 1;
    while ((await SelectCountQuery.byId(rowClass, id)) > 0) {
      id++;
    }
    return id;
  }

  /** True when the signed-in user's row waits for its upload. */
  static async doUpload(rowClass: RowClass<{ userEmail?: string; doUpload?: boolean }>): Promise<true | undefined> {
    return (await SelectBaseQuery.keyValuesCount(rowClass, [ownPair(), ['doUpload', true]])) > 0 || undefined;
  }
}

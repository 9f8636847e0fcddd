import type { IdClass, KeyPair, KeyPairOf, OwnedClass, RowOf } from '../../schema/row-class';
import { ownPair } from '../pairs';
import { type KeyOptions, SelectBaseQuery } from './select-base.query';

type IdOf<Class extends IdClass> = RowOf<Class>['id'];

async function many<Class extends IdClass>(rowClass: Class, pairs: KeyPair[], options?: KeyOptions) {
  const rows = await SelectBaseQuery.keyValuesMany(rowClass, pairs, { ...options, noJoins: true });
  return rows.map((row): IdOf<Class> => row.id);
}

async function one<Class extends IdClass>(rowClass: Class, pairs: KeyPair[]): Promise<IdOf<Class> | undefined> {
  return (await many(rowClass, pairs, { limit: 1 }))[0];
}

/** The row selects, giving only the rows' ids. */
export class SelectIdQuery {
  static all<Class extends IdClass>(rowClass: Class) {
    return many(rowClass, []);
  }

  static one<Class extends IdClass>(rowClass: Class) {
    return one(rowClass, []);
  }

  static byKey<Class extends IdClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return many(rowClass, pairs);
  }

  static oneByKey<Class extends IdClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return one(rowClass, pairs);
  }

  static eitherKey<Class extends IdClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return many(rowClass, pairs, { anyKey: true });
  }

  static owns<Class extends IdClass & OwnedClass>(rowClass: Class) {
    return many(rowClass, [ownPair()]);
  }

  static own<Class extends IdClass & OwnedClass>(rowClass: Class) {
    return one(rowClass, [ownPair()]);
  }

  static byRawKey<Class extends IdClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return many(rowClass, pairs);
  }

  static oneByRawKey<Class extends IdClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return one(rowClass, pairs);
  }
}

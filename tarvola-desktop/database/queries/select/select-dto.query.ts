import type { NotificationRuleDto } from '#common/records/account/notification';
import { NotificationRuleEntity } from '../../entities/forwarding/notification-rule.entity';
import type { ShareEntity } from '../../entities/items/share.entity';
import { splitItemId } from '../../help/item-id';
import { RoleHelp } from '../../help/role.help';
import type { ConvertibleClass, DtoOf, IdClass, KeyPair, KeyPairOf, OwnedClass } from '../../schema/row-class';
import { idPair, type Ids, ownPair } from '../pairs';
import { type KeyOptions, SelectBaseQuery } from './select-base.query';

async function many<Class extends ConvertibleClass>(rowClass: Class, pairs: KeyPair[], options?: KeyOptions) {
  const rows = await SelectBaseQuery.keyValuesMany(rowClass, pairs, options);
  // The compiler resolves `toDto` by the constraint here, and so loses the class's own result type.
  return (await Promise.all(rows.map((row) => row.toDto()))) as DtoOf<Class>[];
}

async function one<Class extends ConvertibleClass>(rowClass: Class, pairs: KeyPair[]) {
  return (await many(rowClass, pairs, { limit: 1 })).at(0);
}

/** The row selects, with every row converted to its transfer record. */
export class SelectDtoQuery {
  static all<Class extends ConvertibleClass>(rowClass: Class) {
    return many(rowClass, []);
  }

  static one<Class extends ConvertibleClass>(rowClass: Class) {
    return one(rowClass, []);
  }

  static byId<Class extends ConvertibleClass & IdClass>(rowClass: Class, ids: Ids) {
    return many(rowClass, [idPair(ids)]);
  }

  static oneById<Class extends ConvertibleClass & IdClass>(rowClass: Class, id: string | number) {
    return one(rowClass, [idPair(id)]);
  }

  static byKey<Class extends ConvertibleClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return many(rowClass, pairs);
  }

  static oneByKey<Class extends ConvertibleClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return one(rowClass, pairs);
  }

  static eitherKey<Class extends ConvertibleClass>(rowClass: Class, ...pairs: KeyPairOf<Class>[]) {
    return many(rowClass, pairs, { anyKey: true });
  }

  static owns<Class extends ConvertibleClass & OwnedClass>(rowClass: Class) {
    return many(rowClass, [ownPair()]);
  }

  static own<Class extends ConvertibleClass & OwnedClass>(rowClass: Class) {
    return one(rowClass, [ownPair()]);
  }

  static byRawKey<Class extends ConvertibleClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return many(rowClass, pairs);
  }

  static oneByRawKey<Class extends ConvertibleClass>(rowClass: Class, ...pairs: KeyPair[]) {
    return one(rowClass, pairs);
  }

  /** The rules of a collar or trap, for those who manage it; nothing when there is none. */
  static async notificationsByShare(share: ShareEntity | undefined): Promise<NotificationRuleDto[] | undefined> {
    if (!share || !RoleHelp.isAtLeast(share, 'DATA_MANAGER')) {
      return undefined;
    }
    const rules = await many(NotificationRuleEntity, [['deviceId', splitItemId(share.id)[1]]]);
    return rules.length > 0 ? rules : undefined;
  }
}

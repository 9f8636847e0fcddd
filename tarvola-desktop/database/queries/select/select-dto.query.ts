import type { NotificationRuleDto } from '#common/records/account/notification';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import { NotificationRuleEntity } from '../../entities/forwarding/notification-rule.entity';
import type { ShareEntity } from '../../entities/items/share.entity';
import { splitItemId } from '../../help/item-id';
import { DeviceHelp } from '../../help/device.help';
import { type ItemClass, ItemHelp, type ItemKind } from '../../help/item.help';
import { RoleHelp } from '../../help/role.help';
import { ShareHelp } from '../../help/share.help';
import type { ConvertibleClass, DtoOf, IdClass, KeyPair, KeyPairOf, OwnedClass } from '../../schema/row-class';
import { idPair, type Ids, ownPair } from '../pairs';
import { dashboardCollars, ownAnimals, ownCollars, ownDropOffs } from './own-item-lists';
import { type KeyOptions, SelectBaseQuery } from './select-base.query';
import { SelectShareQuery } from './select-share.query';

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

  /** Only devices have parameter values to leave out. */
  static async byIdWithoutParameter(itemClass: ItemClass, ids: Ids): Promise<AnyItemDto[]> {
    const deviceClass = DeviceHelp.fromString(itemClass.target);
    if (!deviceClass) {
      return many(itemClass, [idPair(ids)]);
    }
    const rows = await SelectBaseQuery.keyValuesMany(deviceClass, [idPair(ids)]);
    return Promise.all(rows.map((row) => row.toDto('none')));
  }

  /** The items of the kind of which the user holds a share, whatever the role. */
  static async ownItems(kind: ItemClass | ItemTarget, withoutParameter?: boolean): Promise<AnyItemDto[]> {
    const itemClass = ItemHelp.fromString(kind);
    if (itemClass.target === 'animal') {
      return ownAnimals();
    }
    const ids = await SelectShareQuery.ownIds(kind);
    return withoutParameter ? SelectDtoQuery.byIdWithoutParameter(itemClass, ids) : SelectDtoQuery.byId(itemClass, ids);
  }

  static ownAnimals() {
    return ownAnimals();
  }

  static ownCollars(withoutParameter?: boolean) {
    return ownCollars(withoutParameter);
  }

  static ownDropOffs(withoutParameter?: boolean) {
    return ownDropOffs(withoutParameter);
  }

  static dashboardCollars() {
    return dashboardCollars();
  }

  static async notificationsById(kind: ItemKind, id: number): Promise<NotificationRuleDto[] | undefined> {
    return SelectDtoQuery.notificationsByShare(await SelectShareQuery.own(kind, id));
  }

  /** The rules of those of the numbers under which the user manages a collar or a trap. */
  static async notificationRulesByDeviceIds(ids: readonly number[]): Promise<NotificationRuleDto[]> {
    const managers = RoleHelp.allHigher('READER');
    const shares = await Promise.all(
      DeviceHelp.notification().map((kind) => SelectShareQuery.owns(kind, ids, ...managers)),
    );
    const managedIds = ShareHelp.toIds(shares.flat());
    return managedIds.length > 0 ? many(NotificationRuleEntity, [['deviceId', managedIds]]) : [];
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

import type { RoleEnum } from '#common/records/role';
import type { ItemClass, ItemKind } from '../../help/item.help';
import { idPair } from '../pairs';
import { SelectBaseQuery } from './select-base.query';
import { SelectDtoQuery } from './select-dto.query';
import { SelectShareQuery } from './select-share.query';

/** Reads the items of which the signed-in user holds a share; with one of the roles, when any are given. */
export class SelectItemQuery {
  static async ownById<Class extends ItemClass>(itemClass: Class, id: number) {
    return (await SelectShareQuery.ownRole(itemClass, id)) ? SelectDtoQuery.oneById(itemClass, id) : undefined;
  }

  static async owns<Class extends ItemClass>(itemClass: Class, ...roles: RoleEnum[]) {
    return SelectDtoQuery.byId(itemClass, await SelectShareQuery.ownIds(itemClass, ...roles));
  }

  /** The rows, without their relations. */
  static async lazyOwns<Class extends ItemClass>(itemClass: Class, ...roles: RoleEnum[]) {
    const ids = await SelectShareQuery.ownIds(itemClass, ...roles);
    return SelectBaseQuery.keyValuesMany(itemClass, [idPair(ids)], { noJoins: true });
  }

  static ownIds(kind: ItemKind, ...roles: RoleEnum[]) {
    return SelectShareQuery.ownIds(kind, ...roles);
  }

  static ownRole(kind: ItemKind, id: number) {
    return SelectShareQuery.ownRole(kind, id);
  }

  static ownRoles(kind: ItemKind, ids: readonly number[]) {
    return SelectShareQuery.ownRoles(kind, ids);
  }

  static role(kind: ItemKind, email: string, id: number) {
    return SelectShareQuery.role(kind, email, id);
  }
}

/*
 * Looks up the signed-in user's role on one item or several and compares it with a required role.
 * own and owns throw when a role falls short and otherwise return what they found, while isOwn
 * answers with a boolean. The comparison itself is left to RoleHelp.isAtLeast.
 */
import { ErrorEnum } from '#common/error.enum';
import type { RoleEnum } from '#common/records/role';
import type { ItemKind } from '../help/item.help';
import { RoleHelp } from '../help/role.help';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';

/** Tests the role of the signed-in user's own share of an item. */
export class RoleCheck {
  static async own(kind: ItemKind, id: number, atLeastRole?: RoleEnum): Promise<RoleEnum> {
    const role = await SelectQuery.share.ownRole(kind, id);
    RoleCheck.authorized(role, atLeastRole);
    return role;
  }

  static async isOwn(kind: ItemKind, id: number, atLeastRole?: RoleEnum): Promise<boolean> {
    return RoleHelp.isAtLeast(await SelectQuery.share.ownRole(kind, id), atLeastRole);
  }

  /** An id that is listed twice fails, as one without a share does. */
  static async owns(kind: ItemKind, ids: readonly number[], atLeastRole?: RoleEnum): Promise<RoleEnum[]> {
    const roles = await SelectQuery.share.ownRoles(kind, ids);
    // Of three ids, one without a share leaves two roles, so the lengths differ and the call fails
    // even if both roles suffice.
    BasicCheck.authorized(roles.length === ids.length && roles.every((role) => RoleHelp.isAtLeast(role, atLeastRole)));
    return roles;
  }

  /**
   * The assertion narrows role for the type checker, which lets own return it without undefined.
   */
  static authorized(role: RoleEnum | undefined, requiredRole?: RoleEnum): asserts role is RoleEnum {
    BasicCheck.authorized(RoleHelp.isAtLeast(role, requiredRole));
  }

  static value(value: unknown): void {
    BasicCheck.do(RoleHelp.isValue(value), ErrorEnum.INVALID_INPUT);
  }
}

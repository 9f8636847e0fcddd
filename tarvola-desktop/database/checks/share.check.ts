/*
 * Decides whether the signed-in user may read, add, change or remove shares of an item. Adding and
 * changing both begin in grant, which validates the input and fetches the user's role; they then
 * demand DATA_MANAGER, or more if a role involved ranks higher. Changing and removing also compare
 * with the stored roles, matched by e-mail address. Nothing is written here.
 */
import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import type { RoleEnum } from '#common/records/role';
import { ItemHelp } from '../help/item.help';
import { RoleHelp } from '../help/role.help';
import { SelectQuery } from '../queries/select.query';
import { BasicCheck } from './basic-check';
import { RoleCheck } from './role.check';

export interface ShareChanges {
  /**
   * This is the signed-in user's own role; the two lists hold shares as they were submitted, with
   * their new roles.
   */
  role: RoleEnum;
  downgraded: ShareDto[];
  upgraded: ShareDto[];
}

/** Who may see and change an item's shares. Each check yields the user's own role. */
export class ShareCheck {
  static async get(target: ItemTarget, id: number): Promise<RoleEnum> {
    BasicCheck.id(id);
    return RoleCheck.own(target, id, 'ANIMAL_READER');
  }

  /** Nobody grants more than they hold. */
  static async add(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<RoleEnum> {
    const role = await grant(target, id, shares);
    // DATA_MANAGER is the floor: even granting READER takes a data manager.
    RoleCheck.authorized(role, RoleHelp.highest(['DATA_MANAGER', ...shares]));
    return role;
  }

  /** Nobody changes a share above their own, and the owner's stays. */
  static async update(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<ShareChanges> {
    const role = await grant(target, id, shares);
    // The result runs parallel to shares, with undefined where an address has no share, so the
    // index pairs old and new roles below.
    const oldRoles = await storedRoles(target, id, shares);
    BasicCheck.authorized(!oldRoles.includes('OWNER'));
    // The old role counts as well as the new one: turning a DEVICE_MANAGER into a READER takes a
    // role no lower than DEVICE_MANAGER.
    RoleCheck.authorized(role, RoleHelp.highest(['DATA_MANAGER', ...shares, ...oldRoles.flatMap((old) => old ?? [])]));
    return {
      role,
      downgraded: shares.filter((share, index) => RoleHelp.isDowngraded(oldRoles[index], share.role)),
      upgraded: shares.filter((share, index) => RoleHelp.isUpgraded(oldRoles[index], share.role)),
    };
  }

  /** Everybody may leave; removing another user takes a manager whose role is no lower than theirs. */
  static async delete(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<RoleEnum> {
    checkInput(id, shares);
    const role = await RoleCheck.own(target, id, 'READER');
    // With only the user's own share listed, others is empty, the loop below does not run, and
    // READER is enough.
    const others = shares.filter((share) => !BasicCheck.isOwn(share));
    for (const theirRole of await storedRoles(target, id, others)) {
      RoleCheck.authorized(role, RoleHelp.higher(theirRole, 'DATA_MANAGER'));
    }
    return role;
  }
}

function checkInput(id: number, shares: readonly ShareDto[]): void {
  BasicCheck.id(id);
  BasicCheck.input(shares);
  // storedRoles calls toLowerCase on each address, so all of them must be strings by then.
  BasicCheck.string(...shares.map(({ email }) => email));
}

/** What adding and changing have in common. Ownership is passed on, never granted. */
async function grant(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<RoleEnum> {
  // This runs before checkInput, so shares may still be missing here.
  BasicCheck.authorized(!RoleHelp.includesOwner(shares ?? []));
  checkInput(id, shares);
  shares.forEach(({ role }) => RoleCheck.value(role));
  // READER is only the entry condition; add and update demand more once they know which roles are
  // involved.
  const ownRole = await RoleCheck.own(target, id, 'READER');
  const isAvailable = ItemHelp.isDevice(target) || shares.every(({ role }) => role !== 'DEVICE_MANAGER');
  BasicCheck.do(isAvailable, ErrorEnum.ROLE_NOT_AVAILABLE);
  return ownRole;
}

async function storedRoles(target: ItemTarget, id: number, shares: readonly ShareDto[]) {
  const stored = await SelectQuery.share.byId(target, id);
  // Only the submitted address is lowered, so a match relies on userEmail being stored in lower
  // case.
  return shares.map(({ email }) => stored.find(({ userEmail }) => userEmail === email.toLowerCase())?.role);
}

/*
 * Turns items and their share lists into one row per user, sorted by name. Each row sums up the
 * roles that user holds across the selection and what the signed-in user may do with them. The
 * functions are pure, so calling them again yields new row objects.
 */
import type { ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import { compareRoles, isHigherRole } from '#web/shared/roles/share-roles';
import { type SelectionRow, selectionRow } from '../selection/selection-table';

/** One user's shares on the selected items. */
export interface PermissionRow extends SelectionRow {
  userName: string;
  /** By item id. */
  collarRoles: Record<string, ShareRole>;
  /**
   * MULTI means that the user's roles differ between items.
   */
  role: ShareRole | 'MULTI';
  highestRole: ShareRole;
  /**
   * Closed only when the row is purely OWNER and the signed-in user is not an owner; a MULTI row
   * stays enabled.
   */
  isEnabled: boolean;
  /** False when the user is the only owner of some item. */
  canModifyOwner: boolean;
  /**
   * Needs an item the user is missing from and one clear role to extend, not above the signed-in
   * user's own.
   */
  hasAdd: boolean;
}

const ownerCount = ({ shares }: ItemDto) => (shares ?? []).filter(({ role }) => role === 'OWNER').length;

/** `ownRole` is the signed-in user's role over the whole selection. */
export function permissionRows(items: readonly ItemDto[], ownRole: ShareRole): PermissionRow[] {
  const userNames = new Set(items.flatMap(({ shares }) => (shares ?? []).map(({ email }) => email)));
  return [...userNames].sort((first, second) => first.localeCompare(second)).map((name) => rowOf(name, items, ownRole));
}

function rowOf(userName: string, items: readonly ItemDto[], ownRole: ShareRole): PermissionRow {
  const held = items.flatMap((item) => {
    const share = item.shares?.find(({ email }) => email === userName);
    // A share without a role counts as READER.
    return share ? [{ item, role: share.role ?? 'READER' }] : [];
  });
  // Highest role first. OWNER on item 4 and READER on item 5 give MULTI, with OWNER as the
  // highest. The list cannot be empty, as each name was taken from a share.
  const roles = [...new Set(held.map(({ role }) => role))].sort(compareRoles);
  const role = roles.length === 1 ? roles[0] : 'MULTI';
  return {
    ...selectionRow(
      held.map(({ item }) => item.id),
      items.map(({ id }) => id),
    ),
    userName,
    collarRoles: Object.fromEntries(held.map((share) => [share.item.id, share.role])),
    role,
    highestRole: roles[0],
    isEnabled: role !== 'OWNER' || ownRole === 'OWNER',
    canModifyOwner: held.every((share) => share.role !== 'OWNER' || ownerCount(share.item) > 1),
    hasAdd: held.length < items.length && role !== 'MULTI' && !isHigherRole(role, ownRole),
  };
}

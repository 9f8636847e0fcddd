type Role = string | null | undefined;
type RolesById = Readonly<Record<string, Role>> | null | undefined;

/** A higher rank may do everything that a lower one may. */
export const shareRoleRank: Readonly<Record<string, number>> = {
  READER: 1,
  DATA_MANAGER: 2,
  DEVICE_MANAGER: 3,
  OWNER: 4,
};

/** The order in which lists show shares. */
export const roleOrder: ReadonlyMap<Role, number> = new Map([
  ['OWNER', 0],
  ['DEVICE_MANAGER', 1],
  ['DATA_MANAGER', 2],
  ['READER', 3],
]);

/** Sorts by `roleOrder`; other roles come last. */
export function compareRoles(first: Role, second: Role): number {
  return (roleOrder.get(first) ?? roleOrder.size) - (roleOrder.get(second) ?? roleOrder.size);
}

export function roleRank(role: Role): number {
  return shareRoleRank[role ?? ''] ?? 0;
}

export function isHigherRole(role: Role, other: Role): boolean {
  return roleRank(role) > roleRank(other);
}

export function isShareRole(role: Role): boolean {
  return roleRank(role) >= roleRank('READER');
}

/** Sorts items by what setting `target` would do to their role. */
export function splitByRoleChange(roles: RolesById, target: Role) {
  const idsWhere = (test: (role: Role) => boolean) =>
    Object.entries(roles ?? {})
      .filter(([, role]) => role && test(role))
      .map(([id]) => Number(id));
  return {
    downgradeIds: idsWhere((role) => isHigherRole(role, target)),
    upgradeIds: idsWhere((role) => isHigherRole(target, role)),
    unchangedIds: idsWhere((role) => roleRank(role) === roleRank(target)),
  };
}

/** Sets aside the items that would lose a higher role; items without a role are in neither list. */
export function splitUpdatableIds<Id extends string | number>(
  roles: RolesById,
  ids: readonly Id[] | null | undefined,
  target: Role,
) {
  const shared = (ids ?? []).filter((id) => roles?.[String(id)]);
  const isHigher = (id: Id) => isHigherRole(roles?.[String(id)], target);
  return { updatableIds: shared.filter((id) => !isHigher(id)), skippedHigherRoleIds: shared.filter(isHigher) };
}

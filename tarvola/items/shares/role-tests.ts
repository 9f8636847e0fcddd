/*
 * Compares roles by rank, so a role above the one asked for passes as well, for a single role or a
 * whole list.
 */
import { roleRank } from '#web/shared/roles/share-roles';

type Role = string | null | undefined;
type WithRoles = readonly { role?: Role }[];

export function isAtLeastDeviceManager(role: Role): boolean {
  return roleRank(role) >= roleRank('DEVICE_MANAGER');
}

export function isAtLeastDataManager(role: Role): boolean {
  return roleRank(role) >= roleRank('DATA_MANAGER');
}

/**
 * Like the two below, this is true for an empty list.
 */
export const allOwner = (items: WithRoles) => items.every(({ role }) => role === 'OWNER');
export const allDeviceManager = (items: WithRoles) => items.every(({ role }) => isAtLeastDeviceManager(role));
export const allDataManager = (items: WithRoles) => items.every(({ role }) => isAtLeastDataManager(role));

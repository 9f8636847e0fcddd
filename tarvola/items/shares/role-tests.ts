import { roleRank } from '#web/shared/roles/share-roles';

type Role = string | null | undefined;

export function isAtLeastDeviceManager(role: Role): boolean {
  return roleRank(role) >= roleRank('DEVICE_MANAGER');
}

export function isAtLeastDataManager(role: Role): boolean {
  return roleRank(role) >= roleRank('DATA_MANAGER');
}

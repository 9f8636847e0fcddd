import type { ShareRole } from '#common/records/enumerations/item';

export interface RoleOption {
  value: ShareRole;
  label: string;
}

const options: readonly RoleOption[] = [
  { value: 'DEVICE_MANAGER', label: 'Device Manager' },
  { value: 'DATA_MANAGER', label: 'Data Manager' },
  { value: 'READER', label: 'Reader' },
];

/** The roles that can be asked for or given with a share. Ownership moves only by being passed on. */
export function requestableRoles(withDeviceManager: boolean): readonly RoleOption[] {
  return options.filter(({ value }) => withDeviceManager || value !== 'DEVICE_MANAGER');
}

export function getPermissionRoleLabel(role: ShareRole | undefined): string {
  return options.find(({ value }) => value === role)?.label ?? 'Reader';
}

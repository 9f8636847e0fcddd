import type { ShareRole } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';

/** `MULTI`: the user holds different roles on the selected items. */
export type ShownRole = ShareRole | 'MULTI';

/** One of the signed-in user's own open requests for a higher role. */
export type PendingRequest = Pick<RequestedShareDto, 'requestedRole'>;

export interface RoleEntry {
  role: ShareRole;
  isEnabled: boolean;
  /** Set for a role that the user cannot take, but can ask for. */
  upgrade?: { isRequested: boolean; requestText: string };
}

export interface RoleRules {
  isSelectable(role: ShareRole): boolean;
  isUpgrade(role: ShareRole): boolean;
  /** Asking for the role would also lower it on some items. */
  isMixedUpgrade?(role: ShareRole): boolean;
}

export const roleLabels: Record<ShownRole, string> = {
  OWNER: 'Owner',
  DEVICE_MANAGER: 'Device Manager',
  DATA_MANAGER: 'Data Manager',
  READER: 'Reader',
  MULTI: 'Multi',
};

export function requestsFor<Request extends PendingRequest>(
  requests: readonly Request[] | undefined,
  role: ShareRole,
): Request[] {
  return (requests ?? []).filter(({ requestedRole }) => requestedRole === role);
}

/** The entries below "Owner". While one role is requested, no other can be. */
export function lowerRoleEntries(
  rules: RoleRules,
  requests: readonly PendingRequest[] | undefined,
  hideDeviceManager: boolean | undefined,
): RoleEntry[] {
  const managers: ShareRole[] = hideDeviceManager ? ['DATA_MANAGER'] : ['DEVICE_MANAGER', 'DATA_MANAGER'];
  const managerEntries = managers.map((role): RoleEntry => {
    const isRequested = requestsFor(requests, role).length > 0;
    if (!rules.isUpgrade(role) || (requests?.length && !isRequested))
      return { role, isEnabled: rules.isSelectable(role) };
    const requestText = rules.isMixedUpgrade?.(role) ? 'Request & Downgrade' : 'Request Upgrade';
    return { role, isEnabled: false, upgrade: { isRequested, requestText } };
  });
  return [...managerEntries, { role: 'READER', isEnabled: rules.isSelectable('READER') }];
}

/*
 * Works out whether the current user may read from, write to and upload from a device. An
 * administrator is judged by scopes alone, so the target and the device id play no part there.
 * Everyone else is judged by shares: the role on the device itself, or for a configuration device
 * a share of some collar.
 */
import type { ConnectionAccess } from '#common/records/devices/connection';
import { type ItemKind, targetOf } from '#desktop/database/entities/items/item-kind';
import { RoleHelp } from '#desktop/database/help/role.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lib } from '#desktop/support/lib';

/**
 * A provider without a scope check counts as having no scopes, so access is refused.
 */
const hasScopes = (...scopes: string[]) => Lib.provider.hasScopes?.(scopes) ?? false;

export const accessQueries = {
  async connectionAccess(target: ItemKind | undefined, deviceId: number): Promise<ConnectionAccess> {
    return Lib.isAdmin ? accessQueries.adminAccess() : accessQueries.customerAccess(target, deviceId);
  },

  /** A terminal or other configuration device needs no share: it serves whoever manages a collar. */
  async customerAccess(target: ItemKind | undefined, deviceId: number): Promise<ConnectionAccess> {
    if (target && targetOf(target) === 'configurationDevice') {
      const isManager = (await SelectQuery.share.ownIds('collar', ...RoleHelp.allHigher('READER'))).length > 0;
      return { read: isManager, write: isManager, upload: false };
    }
    // Without a target no share is looked up and the role stays undefined, which makes read false.
    const role = target && (await SelectQuery.share.ownRole(target, deviceId));
    const write = RoleHelp.isAtLeast(role, 'DEVICE_MANAGER');
    return { read: Boolean(role), write, upload: write };
  },

  adminAccess(): ConnectionAccess {
    const write = hasScopes('DEVICES_MANAGE', 'DEVICES_ADMIN');
    return {
      read: write || hasScopes('DEVICES_READ', 'MANUFACTURING_READ', 'MANUFACTURING_WRITE', 'MANUFACTURING_ADMIN'),
      write,
      upload: hasScopes('WILDLIFE_UPLOAD', 'MANUFACTURING_ADMIN'),
    };
  },
};

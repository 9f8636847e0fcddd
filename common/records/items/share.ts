import type { ShareRole } from '../enumerations/item';

export interface ShareDto {
  email: string;
  /** A deletion may leave the role out. */
  role?: ShareRole;
}

/** A permission request that waits for an answer. */
export interface RequestedShareDto {
  /** The number of the item, also when it is an animal. */
  deviceId: number;
  email?: string;
  requestedRole?: ShareRole;
}

/** The user's own request for a role on an item. */
export interface PermissionRequestDto {
  id: number;
  name?: string;
  role?: ShareRole;
}

import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import { isHigherRole } from '#web/shared/roles/share-roles';
import { isAtLeastDataManager } from './role-tests';

interface ShareCase {
  item: ItemTarget;
  ownRole?: ShareRole;
  /** The role of the share in question. */
  role?: ShareRole;
  isOwn: boolean;
  numberOfOwners: number;
}

/** Whether the user may end a share, their own or somebody else's. */
export function mayStopSharing({ item, ownRole, role, isOwn, numberOfOwners }: ShareCase): boolean {
  if (!isOwn) return isAtLeastDataManager(ownRole) && role !== 'OWNER' && !isHigherRole(role, ownRole);
  if (role === 'OWNER') return numberOfOwners > 1;
  if (item === 'animal' || item === 'trap') return true;
  return item === 'collar' ? ownRole !== 'OWNER' : ownRole === 'READER';
}

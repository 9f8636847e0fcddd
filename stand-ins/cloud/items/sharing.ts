import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { Call } from '../route';
import type { CloudStore } from '../store/cloud-store';
import type { StoredItem } from '../store/state';
import { isAtLeast, shareOf } from './access';

/** Giving a role also answers the user's request for one. */
export function setRole(item: StoredItem, email: string, role: ShareRole): void {
  const share = shareOf(item, email);
  if (share) share.role = role;
  else item.shares.push({ email, role });
  item.requests = item.requests.filter((request) => request.email !== email);
}

export function removeShare(item: StoredItem, email: string): void {
  item.shares = item.shares.filter((share) => share.email !== email);
}

/** The members of a group; any other item has none. */
export function membersOf(store: CloudStore, kind: ItemTarget, { record }: StoredItem): StoredItem[] {
  const memberKind = ItemHelpGeneric.toMember(kind);
  return memberKind ? (record.membersIds ?? []).flatMap((id) => store.item(memberKind, id) ?? []) : [];
}

/** Gives the users of one item their role on another, up to data manager and never more than the caller holds there. */
export function passRolesOn({ email: caller }: Call, from: StoredItem, to: StoredItem): void {
  const callersRole = shareOf(to, caller)?.role;
  if (!callersRole) return;
  const limit = isAtLeast(callersRole, 'DATA_MANAGER') ? 'DATA_MANAGER' : callersRole;
  for (const share of from.shares) {
    const role = isAtLeast(share.role, limit) ? limit : share.role;
    if (!isAtLeast(shareOf(to, share.email)?.role, role)) setRole(to, share.email, role);
  }
}

/** Takes a member of a group away from a user of that group, as far as the caller may. */
export function revokeMember({ email: caller }: Call, member: StoredItem, email: string): void {
  const role = shareOf(member, email)?.role;
  if (!role || role === 'OWNER') return;
  if (isAtLeast(shareOf(member, caller)?.role, role)) removeShare(member, email);
}

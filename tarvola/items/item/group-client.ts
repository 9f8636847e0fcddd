import type { GroupTarget, MemberTarget } from '#common/channel/item-help-generic';
import type * as userApi from '#web/rest/user/user-api';

export const memberKinds = {
  animalGroup: 'animal',
  collarGroup: 'collar',
  trapGroup: 'trap',
} as const satisfies Record<GroupTarget, MemberTarget>;

/** A group is served by the REST client of its members. */
export function groupClient(clients: userApi.Items, kind: GroupTarget) {
  return clients[memberKinds[kind]];
}

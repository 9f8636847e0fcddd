/*
 * Translates between groups and their members, in both directions: from a group to the kind and
 * ids of what it holds, and from members to the groups that hold them. A kind that is no group is
 * refused before a query runs.
 */
import { ItemHelpGeneric, type MemberTarget } from '#common/channel/item-help-generic';
import { ErrorEnum } from '#common/error.enum';
import type { ItemTarget } from '#common/records/enumerations/item';
import { Check } from '../checks/check';
import { ItemHelp } from '../help/item.help';
import { RelationQuery } from '../queries/relation.query';
import { SelectQuery } from '../queries/select.query';

export function memberTargetOf(groupTarget: ItemTarget): MemberTarget {
  const memberTarget = ItemHelpGeneric.toMember(groupTarget);
  Check.do(memberTarget, ErrorEnum.INVALID_INPUT);
  return memberTarget;
}

export async function memberIdsOf(groupTarget: ItemTarget, id: number): Promise<number[]> {
  // For `collarGroup` the name is taken apart to `collar` and put together again; the detour
  // refuses a kind such as `collar` itself.
  const members = await RelationQuery.load(ItemHelp.fromString(`${memberTargetOf(groupTarget)}Group`), id);
  return members.map((member) => member.id);
}

/** The groups, whoever's they are, that hold any of the members. */
export async function groupsHolding(memberTarget: MemberTarget, memberIds: readonly number[]) {
  const groupClass = ItemHelp.fromString(`${memberTarget}Group`);
  const ids = await SelectQuery.id.byRawKey(groupClass, ['members.id', memberIds]);
  return ids.map((id) => ({ groupClass, id }));
}

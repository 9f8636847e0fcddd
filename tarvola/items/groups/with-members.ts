import type { GroupDto } from '#common/records/items/item';

/** The group with those of the ids appended that it does not hold yet. */
export function withMembers(group: GroupDto, ids: readonly number[]): GroupDto {
  return { ...group, membersIds: [...new Set([...(group.membersIds ?? []), ...ids])] };
}

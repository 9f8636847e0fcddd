import { editValue, isSameValue } from '#common/records/edits';
import type { GroupDto } from '#common/records/items/item';
import type { ChangeSet } from '../../schema/row-class';
import { pick, present } from '../row-fields';

/** A record that was changed offline, while others may have changed the cloud's. */
export type EditedRecord<Dto> = Dto & {
  /**
   * The changed fields, with what they held before. Without it, as earlier versions queued their changes, the whole
   * record counts as changed.
   */
  formerly?: ChangeSet<Dto>;
};

/** The stored record with these fields of the one that a page has sent. */
export function noteEdits<Dto extends object>(
  former: Dto,
  record: Dto,
  fields: readonly (keyof Dto)[],
): EditedRecord<Dto> {
  const formerly: ChangeSet<Dto> = {};
  for (const field of fields) {
    if (isSameValue(record[field], former[field])) continue;
    formerly[field] = former[field] ?? null;
  }
  return { ...former, ...pick(record, fields), formerly };
}

/** What the edited record makes of the one that is there now. */
export async function applyEdits<Dto extends object>(
  edited: EditedRecord<Dto>,
  readCurrent: () => Promise<Dto>,
): Promise<Dto> {
  if (!edited.formerly) return edited;
  const current = await readCurrent();
  const changes = Object.entries(edited.formerly).map(([field, former]) => [
    field,
    editValue(Reflect.get(current, field), Reflect.get(edited, field), former),
  ]);
  return present({ ...current, ...Object.fromEntries(changes) });
}

/** Changes the numbers of a group's members wherever the record holds them. */
export function rewriteMembers(group: EditedRecord<GroupDto>, rewrite: (ids: number[]) => number[]): void {
  for (const holder of [group, group.formerly]) {
    if (holder?.membersIds) holder.membersIds = rewrite(holder.membersIds);
  }
}

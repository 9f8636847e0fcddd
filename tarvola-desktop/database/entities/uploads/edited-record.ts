import { isDeepStrictEqual } from 'node:util';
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

/** Dialogs leave an empty text or a cleared tick where the stored record has nothing. */
function comparable(value: unknown): unknown {
  if (Array.isArray(value)) return value.length > 0 ? new Set(value) : undefined;
  return value || value === 0 ? value : undefined;
}

/** The stored record with these fields of the one that a page has sent. */
export function noteEdits<Dto extends object>(
  former: Dto,
  record: Dto,
  fields: readonly (keyof Dto)[],
): EditedRecord<Dto> {
  const formerly: ChangeSet<Dto> = {};
  for (const field of fields) {
    if (isDeepStrictEqual(comparable(record[field]), comparable(former[field]))) continue;
    formerly[field] = former[field] ?? null;
  }
  return { ...former, ...pick(record, fields), formerly };
}

const setOf = (value: unknown) => new Set<unknown>(Array.isArray(value) ? value : []);

/** Lists change entry by entry. One that the user has not emptied stays as it is rather than end up empty. */
function edit(current: unknown, edited: unknown, former: unknown): unknown {
  if (!Array.isArray(edited) && !Array.isArray(former)) return edited;
  const [before, after] = [setOf(former), setOf(edited)];
  const list = setOf(current).difference(before.difference(after)).union(after.difference(before));
  return list.size > 0 || after.size === 0 ? [...list] : current;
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
    edit(Reflect.get(current, field), Reflect.get(edited, field), former),
  ]);
  return present({ ...current, ...Object.fromEntries(changes) });
}

/** Changes the numbers of a group's members wherever the record holds them. */
export function rewriteMembers(group: EditedRecord<GroupDto>, rewrite: (ids: number[]) => number[]): void {
  for (const holder of [group, group.formerly]) {
    if (holder?.membersIds) holder.membersIds = rewrite(holder.membersIds);
  }
}

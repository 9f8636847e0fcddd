import { applyEdit, membersOf } from '#common/records/edits';
import type { EditedRecord } from '#desktop/database/entities/uploads/upload-queue-entry';

/**
 * What an edit makes of a record. Without one, as earlier versions have queued their changes, all of it is the change.
 * The cloud may answer nothing when it is asked for the current one.
 */
export async function changedRecord<Dto extends object>(
  record: EditedRecord<Dto>,
  readCurrent: () => Promise<Dto | undefined>,
): Promise<Dto> {
  const { edit } = record;
  if (!edit) return record;
  const current = (await readCurrent()) ?? record;
  const changed = applyEdit<Dto>({ ...record, edit: undefined }, edit, current);
  // A group ends with its last member. Whoever has left others in it, which are gone by now, has not meant that.
  const isBereft = membersOf(changed).size === 0 && membersOf(record).size > 0;
  return isBereft ? { ...changed, membersIds: [...membersOf(current)] } : changed;
}

import { applyEdit } from '#common/records/edits';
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
  return applyEdit<Dto>({ ...record, edit: undefined }, edit, current);
}

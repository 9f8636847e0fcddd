import { applyEdit, type Edit } from '#common/records/edits';

/** What an edit makes of a record. Without one, as earlier versions have queued their changes, all of it is the change. */
export async function changedRecord<Dto extends object>(
  record: Dto,
  edit: Edit | undefined,
  readCurrent: () => Promise<Dto>,
): Promise<Dto> {
  return edit ? applyEdit(record, edit, await readCurrent()) : record;
}

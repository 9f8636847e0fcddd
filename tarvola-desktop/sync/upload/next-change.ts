import { differingFields, type Edit, sharedPart, withEdit } from '#common/records/edits';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { SelectQuery } from '#desktop/database/queries/select.query';
import {
  type ActionEntry,
  heldBy,
  isAbout,
  isDeletion,
  isEdit,
  madeBy,
  type Subject,
  subjectOf,
} from './entry-subjects';
import { UploadHelp } from './upload.help';

/** What an addition says of a thing that it makes, with an edit of that. An animal is made with its first deployment. */
function findPart(addition: ActionEntry, made: Subject, edit: Edit): { record: object; edit: Edit } | undefined {
  if (addition.class === 'ShareUpload' || !addition.dto) return undefined;
  if (made === subjectOf(addition)) return { record: addition.dto, edit };
  const [record] = ('deployments' in addition.dto && addition.dto.deployments) || [];
  // Without its own, there would be no animal.
  return record && { record, edit: { ...edit, animalId: record.animalId } };
}

/**
 * Has an addition say what the next later edit of the thing that it makes does, so that it can go out once more. It leaves
 * the queue when that thing is gone here. False when the edit has to wait for what is older and about the same, unless that
 * waits for the addition itself. Answers nothing when the addition says it all.
 */
export async function takeInNextChange(addition: UploadQueueEntry, select = sharedPart): Promise<boolean | undefined> {
  const changes = await UploadHelp.getChanges(addition);
  if (!('channel' in addition) || changes.length === 0) return undefined;
  if (changes.some(isDeletion) && (await SelectQuery.count.byId(addition.target, addition.id)) === 0) {
    await UploadHelp.refuse(addition);
    return true;
  }
  const made = madeBy(addition);
  const held = heldBy(addition);
  const older: Subject[] = [];
  for (const entry of await UploadHelp.getAll()) {
    const said = isEdit(entry) && made.includes(subjectOf(entry)) ? select(entry.dto.edit) : {};
    const part = findPart(addition, subjectOf(entry), said);
    if (part && differingFields(part.record, part.edit).length > 0) {
      if (isAbout(entry, older)) return false;
      Object.assign(part.record, withEdit(part.record, part.edit));
      await UploadHelp.store(addition);
      await UploadHelp.outdate(entry, said);
      return true;
    }
    (isAbout(entry, held) ? held : older).push(...heldBy(entry));
  }
  return undefined;
}

import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import { rewriteMembers } from '#desktop/database/entities/uploads/edited-record';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { itemIdOf } from '#desktop/database/help/item-id';

/** Names an item as its shares do, such as `animal_7`, and a deployment in the same way. */
export type Subject = string;

export const subject = (kind: IdMapping['kind'], id: number): Subject => itemIdOf(kind, id);

/** What the entry changes. The records of what a device was told count apart from the device's own fields. */
export function subjectOf(entry: UploadQueueEntry): Subject {
  switch (entry.class) {
    case 'ItemUpload':
    case 'ShareUpload':
      return subject(entry.target.target, entry.id);
    case 'DeploymentUpload':
      return subject('deployment', entry.id);
    default:
      return itemIdOf(`commands ${entry.dto.deviceClassWithOwnIdPool}`, entry.dto.idDevice);
  }
}

/** What the entry has the cloud create. */
export function madeBy(entry: UploadQueueEntry): Subject[] {
  if (entry.class === 'DeploymentUpload' && entry.channel === 'add') return [subjectOf(entry)];
  if (entry.class !== 'ItemUpload' || entry.channel !== 'add') return [];
  const [first] = entry.dto?.deployments ?? [];
  return [subjectOf(entry), ...(first ? [subject('deployment', first.id)] : [])];
}

/** Whether the entry changes one of the subjects, or puts a collar on one. */
export function isAbout(entry: UploadQueueEntry, subjects: ReadonlySet<Subject>): boolean {
  const animalId = entry.class === 'DeploymentUpload' ? entry.dto?.animalId : undefined;
  return (
    (madeBy(entry).length === 0 && subjects.has(subjectOf(entry))) ||
    (animalId !== undefined && subjects.has(subject('animal', animalId)))
  );
}

const isMissing = (missing: ReadonlySet<Subject>) => (animalId: number) => missing.has(subject('animal', animalId));

/** Whether the entry is about one of the subjects, or puts one into a group or out of it. */
export function refersTo(entry: UploadQueueEntry, subjects: ReadonlySet<Subject>): boolean {
  const group = entry.class === 'ItemUpload' && entry.target.target === 'animalGroup' ? entry.dto : undefined;
  const members = [...(group?.membersIds ?? []), ...(group?.formerly?.membersIds ?? [])];
  return isAbout(entry, subjects) || members.some(isMissing(subjects));
}

/**
 * Takes out of the entry what the cloud has refused to create: under its offline number it could only miss, or hit
 * somebody else's. False when the entry has no purpose without it.
 */
export function leaveOut(entry: UploadQueueEntry, refused: ReadonlySet<Subject>): boolean {
  if (isAbout(entry, refused)) return false;
  if (!refersTo(entry, refused) || entry.class !== 'ItemUpload' || !entry.dto?.membersIds) return true;
  rewriteMembers(entry.dto, (ids) => ids.filter((id) => !isMissing(refused)(id)));
  // An update that leaves no members would end the group, which the user never asked for.
  return entry.dto.membersIds.length > 0 || entry.channel === 'add';
}

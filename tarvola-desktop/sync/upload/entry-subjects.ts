import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import type { CommandQueueEntry, UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { itemIdOf } from '#desktop/database/help/item-id';

/** Names an item as its shares do, such as `animal_7`, and a deployment in the same way. */
export type Subject = string;

/** The entries that can refer to something made offline. */
export type ActionEntry = Exclude<UploadQueueEntry, CommandQueueEntry>;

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

/** The lists in which a group's entry names animals. */
function memberLists(entry: ActionEntry): number[][] {
  if (entry.class !== 'ItemUpload' || entry.target.target !== 'animalGroup' || !entry.dto) return [];
  const { membersIds, edit } = entry.dto;
  return [membersIds, edit?.addedMembers, edit?.removedMembers].filter((ids) => ids !== undefined);
}

/** What the entry changes or puts a collar on: without it, the entry has no purpose. */
function purposeOf(entry: UploadQueueEntry): Subject[] {
  const animalId = entry.class === 'DeploymentUpload' ? entry.dto?.animalId : undefined;
  return [
    ...(madeBy(entry).length === 0 ? [subjectOf(entry)] : []),
    ...(animalId === undefined ? [] : [subject('animal', animalId)]),
  ];
}

/** What the cloud has to have before the entry can be sent. */
export function namesOf(entry: UploadQueueEntry): Subject[] {
  const edit = entry.class === 'ItemUpload' ? entry.dto?.edit : undefined;
  // The other members of an edited group are those that the cloud names by then.
  const members = edit
    ? [...(edit.addedMembers ?? []), ...(edit.removedMembers ?? [])]
    : 'channel' in entry
      ? memberLists(entry).flat()
      : [];
  return [...purposeOf(entry), ...members.map((id) => subject('animal', id))];
}

export const refersTo = (entry: UploadQueueEntry, subjects: ReadonlySet<Subject>): boolean =>
  namesOf(entry).some((one) => subjects.has(one));

/** All members that a group's entry names, also those that the page knew. */
export const membersOf = (entry: ActionEntry): Subject[] =>
  memberLists(entry)
    .flat()
    .map((id) => subject('animal', id));

/** Takes out of the entry what the cloud has refused to create. False when nothing is left to send. */
export function leaveOut(entry: ActionEntry, refused: ReadonlySet<Subject>): boolean {
  for (const ids of memberLists(entry)) {
    ids.splice(0, ids.length, ...ids.filter((id) => !refused.has(subject('animal', id))));
  }
  return !purposeOf(entry).some((one) => refused.has(one));
}

/** Puts the cloud's number in the place of the one that was given offline. */
export function onlineId(entry: ActionEntry, { kind, offlineId, onlineId: id }: IdMapping): void {
  const renumber = (given: number) => (given === offlineId ? id : given);
  const isOfKind = kind === (entry.class === 'DeploymentUpload' ? 'deployment' : entry.target.target);
  if (isOfKind) entry.id = renumber(entry.id);
  if (!('dto' in entry) || !entry.dto) return;
  if (isOfKind) entry.dto.id = renumber(entry.dto.id);
  if (kind !== 'animal') return;
  if (entry.class === 'DeploymentUpload') entry.dto.animalId = renumber(entry.dto.animalId);
  for (const ids of memberLists(entry)) ids.splice(0, ids.length, ...ids.map(renumber));
}

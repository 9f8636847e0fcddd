import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { Edit } from '#common/records/edits';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import type {
  CommandQueueEntry,
  DeploymentQueueEntry,
  ItemQueueEntry,
  UploadQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { itemIdOf } from '#desktop/database/help/item-id';

/** Names an item as its shares do, such as `animal_7`, and a deployment in the same way. */
export type Subject = string;

/** The entries that can refer to something made offline. */
export type ActionEntry = Exclude<UploadQueueEntry, CommandQueueEntry>;

/** What is on its way to be made has no number so far. */
const subjects = (kind: string, ...ids: (number | null | undefined)[]): Subject[] =>
  ids.flatMap((id) => (id ? itemIdOf(kind, id) : []));

/**
 * What comes or goes. Whether it is there, and who wears what, are subjects of their own: a group that names an animal has to
 * wait for its addition or deletion, but for no edit of it, and its next deployment only for those before.
 */
export const allOf = (kind: IdMapping['kind'], id?: number): Subject[] =>
  [kind, `presence of ${kind}`, `time of ${kind}`].flatMap((name) => subjects(name, id));

export const kindOf = (entry: ActionEntry): IdMapping['kind'] =>
  entry.class === 'DeploymentUpload' ? 'deployment' : entry.target.target;

/** What the entry changes. The records of what a device was told count apart from the device's own fields. */
export const subjectOf = (entry: UploadQueueEntry): Subject =>
  'channel' in entry
    ? itemIdOf(kindOf(entry), entry.id)
    : itemIdOf(`commands ${entry.dto.deviceClassWithOwnIdPool}`, entry.dto.idDevice);

export type Addition = (ItemQueueEntry | DeploymentQueueEntry) & { channel: 'add' };

export const isAddition = (entry: UploadQueueEntry): entry is Addition =>
  'channel' in entry && entry.channel === 'add' && entry.class !== 'ShareUpload';

export const isDeletion = (entry: UploadQueueEntry): boolean =>
  'channel' in entry && entry.channel === 'delete' && entry.class !== 'ShareUpload';

export type EditEntry = (ItemQueueEntry | DeploymentQueueEntry) & { dto: { edit: Edit } };

export const isEdit = (entry: UploadQueueEntry): entry is EditEntry =>
  'channel' in entry && entry.class !== 'ShareUpload' && entry.dto?.edit !== undefined;

/** An animal is made with its first deployment. */
export const firstDeployment = (entry: UploadQueueEntry) =>
  entry.class === 'ItemUpload' && entry.channel === 'add' ? entry.dto?.deployments?.at(0) : undefined;

/** What the entry has the cloud create. */
export const madeBy = (entry: UploadQueueEntry): Subject[] =>
  isAddition(entry) ? [...allOf(kindOf(entry), entry.id), ...allOf('deployment', firstDeployment(entry)?.id)] : [];

export const memberKindOf = (entry: ActionEntry) =>
  entry.class === 'ItemUpload' ? ItemHelpGeneric.toMember(entry.target.target) : undefined;

/** A request may hold null in the place of a list. */
const presenceOf = (entry: ActionEntry, ...lists: (number[] | null | undefined)[]) =>
  subjects(`presence of ${memberKindOf(entry)}`, ...lists.flatMap((members) => members ?? []));

/** The members that a group's entry names: all of a new one, and those that an edit adds or takes out. */
function namedMembers(entry: ActionEntry): Subject[] {
  if (entry.class !== 'ItemUpload') return [];
  const { membersIds, edit } = entry.dto ?? {};
  return edit ? presenceOf(entry, edit.addedMembers, edit.removedMembers) : presenceOf(entry, membersIds);
}

/** With those that an edit leaves alone: a group cannot be changed while one of its members is being deleted. */
export const allMembers = (entry: ActionEntry): Subject[] =>
  entry.class === 'ItemUpload' ? presenceOf(entry, entry.dto?.membersIds) : [];

/** The animals and collars that the entry brings together or parts. */
function pairsIn(entry: ActionEntry): Pick<Edit, 'animalId' | 'collarId'>[] {
  if (entry.class === 'ShareUpload' || !entry.dto) return [];
  const { channel, dto } = entry;
  // The record of an edited animal also lists deployments, which its edit leaves alone.
  const deployments = ('deployments' in dto && channel !== 'update' && dto.deployments) || [];
  return [dto, dto.edit ?? {}, ...deployments];
}

/** All that the entry is about. Of two entries that share any of it, the older one has to reach the cloud first. */
export function subjectsOf(entry: UploadQueueEntry): Subject[] {
  if (!('channel' in entry)) return [subjectOf(entry)];
  const pairs = pairsIn(entry);
  const animalIds = pairs.map(({ animalId }) => animalId);
  const members = namedMembers(entry);
  const mayEndAnimal = entry.channel === 'delete' || ('confirmAnimalDeletion' in entry && entry.confirmAnimalDeletion);
  const shares = entry.class === 'ShareUpload' ? (entry.shares ?? []) : [];
  // Whoever gets or loses a group gets or loses its members with it.
  const isWhole = entry.channel === 'delete' || entry.class === 'ShareUpload' || members.length > 0;
  return [
    ...madeBy(entry),
    ...(isWhole ? allOf : subjects)(kindOf(entry), entry.id),
    ...shares.map(({ email }) => `access of ${email}`),
    ...subjects('time of animal', ...animalIds),
    ...subjects('time of collar', ...pairs.map(({ collarId }) => collarId)),
    ...subjects('presence of animal', ...(mayEndAnimal ? animalIds : [])),
    ...members,
  ];
}

export const isAbout = (entry: UploadQueueEntry, subjects: readonly Subject[]): boolean =>
  subjectsOf(entry).some((one) => subjects.includes(one));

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
 * What is made or deleted. Whether it is there at all is a subject of its own: a group that names an animal has to wait for
 * its addition or deletion, but for no edit of it.
 */
export const made = (kind: IdMapping['kind'], id?: number): Subject[] =>
  [kind, `presence of ${kind}`].flatMap((name) => subjects(name, id));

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
  isAddition(entry) ? [...made(kindOf(entry), entry.id), ...made('deployment', firstDeployment(entry)?.id)] : [];

/** The lists in which a group's entry names animals: the members that the page knew, and those that come and go. */
function memberLists(entry: ActionEntry): number[][] {
  if (entry.class !== 'ItemUpload' || entry.target.target !== 'animalGroup') return [];
  const { membersIds = [], edit } = entry.dto ?? {};
  return [membersIds, edit?.addedMembers ?? [], edit?.removedMembers ?? []];
}

/** The other members of an edited group are those that the cloud names by then. */
const namedLists = (entry: ActionEntry): number[][] =>
  isEdit(entry) ? memberLists(entry).slice(1) : memberLists(entry).slice(0, 1);

/** With those that an edit leaves alone: a group cannot be changed while one of its members is being deleted. */
export const groupMembersOf = (entry: ActionEntry): Subject[] =>
  subjects('presence of animal', ...memberLists(entry).flat());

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
  const animalIds = pairs.map((pair) => pair.animalId);
  const mayEndAnimal = entry.channel === 'delete' || ('confirmAnimalDeletion' in entry && entry.confirmAnimalDeletion);
  // Whoever gets or loses a group gets or loses its members with it.
  const shares = entry.class === 'ShareUpload' ? (entry.shares ?? []) : undefined;
  return [
    ...madeBy(entry),
    ...(shares || entry.channel === 'delete' ? made : subjects)(kindOf(entry), entry.id),
    ...(shares ?? []).map(({ email }) => `access of ${email}`),
    ...(shares ? subjects(`users of ${kindOf(entry)}`, entry.id) : []),
    ...subjects('animal', ...animalIds),
    ...pairs.flatMap((pair) => subjects('collar', pair.collarId)),
    ...subjects('presence of animal', ...namedLists(entry).flat(), ...(mayEndAnimal ? animalIds : [])),
  ];
}

/** What an edit builds on: what it names, whose time together it changes, and who gets or loses members with their group. */
export function neededBy(entry: EditEntry): Subject[] {
  const { edit }: { edit: Edit } = entry.dto;
  const moved: Edit = 'startDate' in edit || 'endDate' in edit ? entry.dto : {};
  return [
    ...subjects('animal', edit.animalId, moved.animalId, ...(edit.addedMembers ?? [])),
    ...subjects('collar', edit.collarId, moved.collarId),
    ...(edit.addedMembers || edit.removedMembers ? subjects(`users of ${kindOf(entry)}`, entry.id) : []),
  ];
}

export const isAbout = (entry: UploadQueueEntry, subjects: readonly Subject[]): boolean =>
  subjectsOf(entry).some((one) => subjects.includes(one));

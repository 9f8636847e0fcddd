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

/** What is made or deleted. Whether it is there at all is a subject of its own, because groups mind only that. */
export const made = (kind: IdMapping['kind'], id?: number): Subject[] =>
  [kind, `presence of ${kind}`].flatMap((name) => subjects(name, id));

export const kindOf = (entry: ActionEntry): IdMapping['kind'] =>
  entry.class === 'DeploymentUpload' ? 'deployment' : entry.target.target;

/** What the entry changes. The records of what a device was told count apart from the device's own fields. */
export const subjectOf = (entry: UploadQueueEntry): Subject =>
  'channel' in entry
    ? itemIdOf(kindOf(entry), entry.id)
    : itemIdOf(`commands ${entry.dto.deviceClassWithOwnIdPool}`, entry.dto.idDevice);

export type Addition = (ItemQueueEntry | DeploymentQueueEntry) & { channel: 'add'; isSent?: boolean };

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

/** With those that an edit leaves alone: a group cannot be changed while one of its members is being deleted. */
export const membersOf = (entry: ActionEntry): Subject[] =>
  subjects('presence of animal', ...memberLists(entry).flat());

/** The fields of an edit that can need the room which another change makes, or make room for it. */
const places = ['animalId', 'collarId', 'startDate', 'endDate'];

/** The animals and collars that the entry brings together or parts, or whose time together it changes. */
function pairsIn(entry: ActionEntry): Pick<Edit, 'animalId' | 'collarId'>[] {
  if (entry.class === 'ShareUpload' || !entry.dto) return [];
  const { channel, dto } = entry;
  const { edit } = dto;
  if (edit && !places.some((field) => field in edit)) return [];
  // The record of an edited animal also lists deployments, which its edit leaves alone.
  const deployments = ('deployments' in dto && channel !== 'update' && dto.deployments) || [];
  return [dto, edit ?? {}, ...deployments];
}

const deploymentsOf = (pairs: ReturnType<typeof pairsIn>): Subject[] => [
  ...subjects('deployments of animal', ...pairs.map(({ animalId }) => animalId)),
  ...subjects('deployments of collar', ...pairs.map(({ collarId }) => collarId)),
];

/** What the entry finds in the cloud as an older change has left it: free collars, and the members of a group. */
export function needsOf(entry: ActionEntry): Subject[] {
  // The other members of an edited group are those that the cloud names by then.
  const members = isEdit(entry) ? memberLists(entry).slice(1) : memberLists(entry).slice(0, 1);
  return [...deploymentsOf(pairsIn(entry)), ...subjects('presence of animal', ...members.flat())];
}

/** What the entry makes, ends or gives room, so that a later one may need it. */
export function effectsOf(entry: ActionEntry): Subject[] {
  const { animalId }: Edit = ('dto' in entry && entry.dto) || {};
  const mayEndAnimal = entry.channel === 'delete' || ('confirmAnimalDeletion' in entry && entry.confirmAnimalDeletion);
  return [
    ...(isDeletion(entry) ? made(kindOf(entry), entry.id) : madeBy(entry)),
    ...subjects('presence of animal', mayEndAnimal ? animalId : undefined),
    ...deploymentsOf(pairsIn(entry)),
  ];
}

/** All that the entry is about. Of two entries that share any of it, the older one has to reach the cloud first. */
export function subjectsOf(entry: UploadQueueEntry): Subject[] {
  if (!('channel' in entry)) return [subjectOf(entry)];
  if (entry.class === 'ShareUpload') {
    // Whoever gets or loses a group gets or loses its members with it.
    return [...made(kindOf(entry), entry.id), ...(entry.shares ?? []).map(({ email }) => `access of ${email}`)];
  }
  const { animalId }: Edit = entry.dto ?? {};
  const pairs = pairsIn(entry);
  return [
    ...subjects(kindOf(entry), entry.id),
    ...subjects('animal', animalId, ...pairs.map((pair) => pair.animalId)),
    ...subjects('collar', ...pairs.map(({ collarId }) => collarId)),
    ...effectsOf(entry),
    ...needsOf(entry),
  ];
}

const ANYTHING = 'anything';

/** What no later entry may be about while this one waits. Earlier versions have queued deletions without a record to tell. */
export const heldBy = (entry: UploadQueueEntry): Subject[] =>
  entry.class !== 'ShareUpload' && !entry.dto ? [ANYTHING] : subjectsOf(entry);

export const isAbout = (entry: UploadQueueEntry, subjects: readonly Subject[]): boolean =>
  [...subjectsOf(entry), ANYTHING].some((one) => subjects.includes(one));

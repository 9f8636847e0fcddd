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

const kindOf = (entry: ActionEntry) => (entry.class === 'DeploymentUpload' ? 'deployment' : entry.target.target);

/** What the entry changes. The records of what a device was told count apart from the device's own fields. */
export const subjectOf = (entry: UploadQueueEntry): Subject =>
  'channel' in entry
    ? itemIdOf(kindOf(entry), entry.id)
    : itemIdOf(`commands ${entry.dto.deviceClassWithOwnIdPool}`, entry.dto.idDevice);

/** What the entry has the cloud create. */
export function madeBy(entry: UploadQueueEntry): Subject[] {
  if (!('channel' in entry) || entry.channel !== 'add' || entry.class === 'ShareUpload') return [];
  const [first] = (entry.class === 'ItemUpload' && entry.dto?.deployments) || [];
  return [...made(kindOf(entry), entry.id), ...made('deployment', first?.id)];
}

export const isDeletion = (entry: UploadQueueEntry): boolean =>
  'channel' in entry && entry.channel === 'delete' && entry.class !== 'ShareUpload';

export type EditEntry = (ItemQueueEntry | DeploymentQueueEntry) & { dto: { edit: Edit } };

export const isEdit = (entry: UploadQueueEntry): entry is EditEntry =>
  'channel' in entry && entry.class !== 'ShareUpload' && entry.dto?.edit !== undefined;

/** The lists in which a group's entry names animals: the members that the page knew, and those that come and go. */
function memberLists(entry: ActionEntry): number[][] {
  if (entry.class !== 'ItemUpload' || entry.target.target !== 'animalGroup') return [];
  const { membersIds = [], edit } = entry.dto ?? {};
  return [membersIds, edit?.addedMembers ?? [], edit?.removedMembers ?? []];
}

/** The other members of an edited group are those that the cloud names by then. */
function namedLists(entry: ActionEntry): number[][] {
  const lists = memberLists(entry);
  return 'dto' in entry && entry.dto?.edit ? lists.slice(1) : lists.slice(0, 1);
}

/** With those that an edit leaves alone: a group cannot be changed while one of its members is being deleted. */
export const membersOf = (entry: ActionEntry): Subject[] =>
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
    ...subjects('animal', ...animalIds),
    ...pairs.flatMap((pair) => subjects('collar', pair.collarId)),
    ...subjects('presence of animal', ...namedLists(entry).flat(), ...(mayEndAnimal ? animalIds : [])),
  ];
}

const ANYTHING = 'anything';

/** What no later entry may be about while this one waits. Earlier versions have queued deletions without a record to tell. */
export const heldBy = (entry: UploadQueueEntry): Subject[] =>
  entry.class !== 'ShareUpload' && !entry.dto ? [ANYTHING] : subjectsOf(entry);

export const isAbout = (entry: UploadQueueEntry, subjects: readonly Subject[]): boolean =>
  [...subjectsOf(entry), ANYTHING].some((one) => subjects.includes(one));

/** Takes out of the entry what the cloud has refused to create. False when nothing is left to send. */
export function leaveOut(entry: ActionEntry, refused: readonly Subject[]): boolean {
  const isLeft = (id: number) => !refused.includes(itemIdOf('animal', id));
  for (const ids of namedLists(entry)) ids.splice(0, ids.length, ...ids.filter(isLeft));
  return !isAbout(entry, refused);
}

/** The entry with the cloud's numbers in the place of those that were given offline. */
export function onlineId<Entry extends ActionEntry>(given: Entry, mappings: readonly IdMapping[]): Entry {
  const entry = 'dto' in given ? { ...given, dto: structuredClone(given.dto) } : { ...given };
  for (const { kind, ...mapping } of mappings) {
    const renumber = (id: number) => (id === mapping.offlineId ? mapping.onlineId : id);
    if (kind === kindOf(entry)) {
      entry.id = renumber(entry.id);
      if ('dto' in entry && entry.dto) entry.dto.id = entry.id;
    }
    if (kind !== 'animal') continue;
    for (const pair of pairsIn(entry)) if (pair.animalId) pair.animalId = renumber(pair.animalId);
    for (const ids of memberLists(entry)) ids.splice(0, ids.length, ...ids.map(renumber));
  }
  return entry;
}

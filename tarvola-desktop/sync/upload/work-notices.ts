import { differingFields, type Edit, enteredFor, type Field, fieldsIn } from '#common/records/edits';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { capitalizeFirstLetter, hyphenated } from '#common/text';
import { AnimalSpeciesEntity } from '#desktop/database/entities/items/animal-species.entity';
import { ItemEntity } from '#desktop/database/entities/items/item.entity';
import { IdMappingEntity } from '#desktop/database/entities/uploads/id-mapping.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { WorkNoticeEntity } from '#desktop/database/entities/uploads/work-notice.entity';
import { itemIdOf } from '#desktop/database/help/item-id';
import { DeleteQuery } from '#desktop/database/queries/delete.query';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lib } from '#desktop/support/lib';
import { firstDeployment, isDeletion, isEdit } from './entry-subjects';

const day = (value: string) => value.slice(0, 'yyyy-mm-dd'.length);
const choice = (value: string) => value.replaceAll('_', ' ').toLowerCase();
const species = async (id: string) => (await SelectQuery.oneById(AnimalSpeciesEntity, id))?.english ?? id;

/** What the dialogs call the fields, and how their values read. The title names the animal. */
const labels: { [Name in Field]?: [label: string, word?: (value: string) => string | Promise<string>] } = {
  name: ['Name'],
  animalSpeciesId: ['Species', species],
  animalSex: ['Sex', choice],
  dateOfBirth: ['Date of Birth', day],
  dateOfDeath: ['Date of Death', day],
  deathComment: ['Death Comment'],
  description: ['Description'],
  label: ['Personal Notes'],
  colorRgbCode: ['Color'],
  collarId: ['Collar'],
  startDate: ['Start Deployment', day],
  age: ['Age', choice],
  weight: ['Weight (kg)'],
  startLatitude: ['Start Latitude'],
  startLongitude: ['Start Longitude'],
  startPerson: ['Deploy on Person'],
  comment: ['Deployment Comment'],
  endDate: ['End Deployment', day],
  endType: ['Deployment End Type', choice],
  endLatitude: ['End Latitude'],
  endLongitude: ['End Longitude'],
  endPerson: ['Deploy off Person'],
};

async function wordFor(record: object, field: Field): Promise<string> {
  const value = String(Reflect.get(record, field) ?? '');
  return value ? (labels[field]?.[1]?.(value) ?? value) : 'none';
}

/** The values that were entered, line by line. Of those that a record of the same thing holds too, there is nothing to say. */
async function linesOf(entered: Edit, record?: object): Promise<string[]> {
  const lines: string[] = [];
  // Without a record to compare with, what was emptied is told only where there is nothing else.
  const differing = differingFields(record ?? {}, entered);
  for (const field of record || differing.length > 0 ? differing : fieldsIn(entered)) {
    const kept = record ? ` (Tarvola Web: ${await wordFor(record, field)})` : '';
    if (labels[field]) lines.push(`${labels[field][0]}: ${await wordFor(entered, field)}${kept}`);
  }
  return lines;
}

const kindName = (target: ItemTarget) => hyphenated(target).replace('-group', ' group');
export const itemTitle = (target: ItemTarget, name = '') => capitalizeFirstLetter(`${kindName(target)} ${name}`);
export const deploymentTitle = (animalName = '') => `Deployment of ${animalName}`;

/** What this run has brought to the cloud is still stored under the number that it was made with. */
async function nameOf(kind: ItemTarget, id: number, given?: string): Promise<string> {
  if (ItemHelpGeneric.isDevice(kind)) return String(id);
  if (given) return given;
  const mappings = await SelectQuery.byKey(IdMappingEntity, ['action', IdMappingEntity.action]);
  const made = mappings.map((row) => row.toDto()).find((one) => one.kind === kind && one.onlineId === id);
  return (await SelectQuery.oneById(ItemEntity, itemIdOf(kind, made?.offlineId ?? id)))?.name || String(id);
}

/** Names a change as its user knows it. */
async function titleOf(entry: UploadQueueEntry): Promise<string> {
  switch (entry.class) {
    case 'ItemUpload':
      return itemTitle(entry.target.target, await nameOf(entry.target.target, entry.id, entry.dto?.name));
    case 'ShareUpload':
      return `Shares of ${kindName(entry.target.target)} ${await nameOf(entry.target.target, entry.id)}`;
    case 'DeploymentUpload':
      return entry.dto
        ? deploymentTitle(await nameOf('animal', entry.dto.animalId, entry.dto.animalName))
        : 'Deployment';
    default:
      return `Settings of device ${entry.dto.idDevice}`;
  }
}

/** An animal is made with its first deployment. Of an edited record, only the edit is the user's work. */
function enteredIn(entry: UploadQueueEntry): Edit {
  if (entry.class !== 'ItemUpload' && entry.class !== 'DeploymentUpload') return {};
  return entry.dto?.edit ?? enteredFor({ ...firstDeployment(entry), ...entry.dto });
}

/** The members that a group was to get or to lose. Of those with which a record of it agrees, there is nothing to say. */
async function memberLinesOf(entry: UploadQueueEntry, record?: AnyItemDto): Promise<string[]> {
  const kind = entry.class === 'ItemUpload' && ItemHelpGeneric.toMember(entry.target.target);
  if (!kind || !entry.dto) return [];
  const { addedMembers, removedMembers }: Edit = entry.dto.edit ?? { addedMembers: entry.dto.membersIds };
  const members = new Set(record ? record.membersIds : removedMembers);
  const lists = {
    Members: addedMembers?.filter((id) => !members.has(id)),
    'Removed Members': removedMembers?.filter((id) => members.has(id)),
  };
  const lines = Object.entries(lists).map(async ([label, ids = []]) =>
    ids.length > 0 ? [`${label}: ${(await Promise.all(ids.map((id) => nameOf(kind, id)))).join(', ')}`] : [],
  );
  return (await Promise.all(lines)).flat();
}

/** Who was to get access, or to lose it. */
function accessIn(entry: UploadQueueEntry): string[] {
  if (entry.class !== 'ShareUpload') return [];
  const { channel, shares = [] } = entry;
  return shares.map(({ email, role = '' }) =>
    channel === 'delete' ? `Removed: ${email}` : `${email}: ${choice(role)}`,
  );
}

const textOf = (reason: string, lines: string[]) =>
  [reason, ...(lines.length > 0 ? ['You had entered:', ...lines] : [])].join('\n');

/** Tells the owner of a waiting change that it was refused, with all that was entered. It will be nowhere else. */
export async function noteRefusal(userEmail: string, entry: UploadQueueEntry, reason: string): Promise<void> {
  const entered = enteredIn(entry);
  // An animal can have several deployments. The start tells which one was edited.
  const { startDate }: Edit = (isEdit(entry) && entry.class === 'DeploymentUpload' && entry.dto) || {};
  const which = startDate && !('startDate' in entered) ? await linesOf({ startDate }) : [];
  const text = isDeletion(entry)
    ? `${reason}\nYou had deleted it.`
    : textOf(reason, [...accessIn(entry), ...which, ...(await linesOf(entered)), ...(await memberLinesOf(entry))]);
  await InsertQuery.do(new WorkNoticeEntity(userEmail, await titleOf(entry), text));
}

async function noteDifference(title: string, reason: string, lines: string[]): Promise<void> {
  if (lines.length === 0) return;
  const text = textOf(reason, lines);
  // A run that broke off may have said the same.
  await DeleteQuery.ownByKey(WorkNoticeEntity, ['title', title], ['text', text]);
  await InsertQuery.do(new WorkNoticeEntity(Lib.userEmail, title, text));
  // After a run, the pages ask by themselves, but not after a single change, whose answer was lost.
  if (!Lib.synchronizing) Lib.provider.send('app', 'onWorkNotice');
}

/** Tells the signed-in user what a record in the cloud says in place of what was entered. Of colours, each user has their own. */
export const noteKept = async (title: string, { colorRgbCode, ...entered }: Edit, record: object): Promise<void> =>
  noteDifference(title, 'Tarvola Web had this already, and has kept its own values.', await linesOf(entered, record));

/** Tells the signed-in user what the cloud has left out of a change that it has accepted. */
export const noteLeftOut = async (entry: UploadQueueEntry, record: AnyItemDto | DeploymentDto): Promise<void> =>
  noteDifference(await titleOf(entry), 'Tarvola Web has not taken over all of this.', [
    ...(await linesOf(enteredIn(entry), record)),
    ...(await memberLinesOf(entry, record)),
  ]);

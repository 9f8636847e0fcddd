import { type Edit, withEdit } from '#common/records/edits';
import { AnimalEntity } from '#desktop/database/entities/items/animal.entity';
import { DeploymentUploadEntity } from '#desktop/database/entities/uploads/deployment-upload.entity';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ShareUploadEntity } from '#desktop/database/entities/uploads/share-upload.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { itemIdOf } from '#desktop/database/help/item-id';
import { SelectQuery } from '#desktop/database/queries/select.query';
import type { RowClass } from '#desktop/database/schema/row-class';
import { onlineId } from './entry-numbers';
import {
  type ActionEntry,
  type Addition,
  type EditEntry,
  firstDeployment,
  isAbout,
  isAddition,
  isDeletion,
  isEdit,
  madeBy,
  type Subject,
  subjectOf,
  subjectsOf,
} from './entry-subjects';
import { type ActionRecord, UploadHelp } from './upload.help';

const isGone = async (rowClass: RowClass, id: number) => (await SelectQuery.count.byId(rowClass, id)) === 0;

/** The user's own addition of something that the cloud has not been asked for so far. */
async function findUnsent(isMaking: (addition: Addition) => boolean): Promise<Addition | undefined> {
  const additions = (await UploadHelp.getList()).filter(isAddition);
  return additions.find((addition) => !addition.isSent && isMaking(addition));
}

/** Has an addition say what an edit does to the thing that it makes, unless the edit builds on a change that came between. */
async function joinEdit(entry: EditEntry): Promise<void> {
  const subject = subjectOf(entry);
  const addition = await findUnsent((one) => madeBy(one).includes(subject));
  if (!addition) return;
  const record = subject === subjectOf(addition) ? addition.dto : firstDeployment(addition);
  const { edit } = entry.dto;
  // Without its own deployment, there would be no animal.
  if (!record || (record !== addition.dto && edit.animalId)) return;
  const needed = subjectsOf(entry).filter((one) => one !== subject);
  const between = (await UploadHelp.getAll(addition.time + 1)).filter(({ time }) => time < entry.time);
  if (between.some((one) => isAbout(one, needed))) return;
  Object.assign(record, withEdit(record, edit));
  await UploadHelp.store(addition);
  await UploadHelp.outdate(entry);
  await UploadHelp.remove(entry);
}

/** What a change has ended here. A deployment can take its animal along, and a group goes with its last member. */
async function endedBy(change: ActionEntry): Promise<Subject | undefined> {
  if (!isDeletion(change)) return (await isGone(change.target, change.id)) ? subjectOf(change) : undefined;
  const { animalId }: Edit = ('dto' in change && change.dto) || {};
  return animalId && (await isGone(AnimalEntity, animalId)) ? itemIdOf('animal', animalId) : subjectOf(change);
}

/** Takes an addition that was taken back out of the queue, with all that hangs on it. */
async function withdraw(ended: Subject): Promise<void> {
  const addition = await findUnsent((one) => subjectOf(one) === ended);
  // A deployment that the animal has taken over goes with it, so that the cloud has to hear of both.
  const isTakenOver = (one: UploadQueueEntry) => isEdit(one) && one.dto.edit.animalId === addition?.id;
  if (addition && !(await UploadHelp.getList()).some(isTakenOver)) await UploadHelp.drop(addition);
}

/** A new row for the change, behind all others. */
function recordOf(change: ActionEntry): ActionRecord {
  const { channel, id } = change;
  switch (change.class) {
    case 'ItemUpload':
      return new ItemUploadEntity(channel, change.target, id, change.dto, change.queryFlag);
    case 'ShareUpload':
      return new ShareUploadEntity(channel, change.target, id, change.shares, change.keepAccess);
    case 'DeploymentUpload':
      return new DeploymentUploadEntity(channel, id, change.dto, change.confirmAnimalDeletion);
  }
}

/** Has a change in the queue become a part of the addition of what it is about, if that can take it in. */
async function join(change: ActionEntry): Promise<void> {
  const ended = await endedBy(change);
  if (ended) await withdraw(ended);
  else if (isEdit(change)) await joinEdit(change);
}

/** Queues a change. What was made offline is one piece of work until it is sent: a later change to it joins its addition. */
export async function queueChange(given: ActionEntry, isSent: boolean): Promise<void> {
  const record = recordOf(onlineId(given, await UploadHelp.getMappings()));
  await UploadHelp.add(record, isSent);
  await join(record.toDto());
}

/** Takes an addition whose answer was lost as never sent, when the cloud has nothing of it. What came later joins it now. */
export async function takeAsUnsent(addition: Addition): Promise<void> {
  await UploadHelp.store({ ...addition, isSent: false });
  const later = (await UploadHelp.getList()).filter(({ time }) => time > addition.time);
  for (const change of later) if ('channel' in change) await join(change);
}

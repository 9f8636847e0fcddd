import { type Edit, withEdit } from '#common/records/edits';
import { AnimalEntity } from '#desktop/database/entities/items/animal.entity';
import type { UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';
import { itemIdOf } from '#desktop/database/help/item-id';
import { SelectQuery } from '#desktop/database/queries/select.query';
import type { RowClass } from '#desktop/database/schema/row-class';
import { onlineId } from './entry-numbers';
import {
  type ActionEntry,
  type Addition,
  type EditEntry,
  effectsOf,
  firstDeployment,
  isAbout,
  isAddition,
  isDeletion,
  isEdit,
  needsOf,
  madeBy,
  type Subject,
  subjectOf,
} from './entry-subjects';
import { type ActionRecord, UploadHelp } from './upload.help';

const isGone = async (rowClass: RowClass, id: number) => (await SelectQuery.count.byId(rowClass, id)) === 0;

/** The user's own addition of something that the cloud has not been asked for so far. */
async function findUnsent(isMaking: (addition: Addition) => boolean): Promise<Addition | undefined> {
  const additions = (await UploadHelp.getList()).filter(isAddition);
  return additions.find((addition) => !addition.isSent && isMaking(addition));
}

/**
 * Has an addition say what an edit does to the thing that it makes. Not when the edit needs what another change has done
 * in between, such as the end of a deployment on the collar.
 */
async function joinEdit(entry: EditEntry): Promise<boolean> {
  const subject = subjectOf(entry);
  const addition = await findUnsent((one) => madeBy(one).includes(subject));
  if (!addition?.dto) return false;
  const { edit } = entry.dto;
  const record = subject === subjectOf(addition) ? addition.dto : firstDeployment(addition);
  // Without its own deployment, there would be no animal.
  if (!record || (record !== addition.dto && edit.animalId)) return false;
  const since = (await UploadHelp.getAll(addition.time + 1)).filter((one) => 'channel' in one);
  const done = new Set(since.flatMap(effectsOf)).difference(new Set(madeBy(addition)));
  if (needsOf(entry).some((need) => done.has(need))) return false;
  Object.assign(record, withEdit(record, edit));
  await UploadHelp.store(addition);
  await UploadHelp.outdate(entry);
  return true;
}

/** What a change has ended here. A deployment can take its animal along, and a group goes with its last member. */
async function endedBy(change: ActionEntry): Promise<Subject | undefined> {
  if (!isDeletion(change)) return (await isGone(change.target, change.id)) ? subjectOf(change) : undefined;
  const { animalId }: Edit = ('dto' in change && change.dto) || {};
  return animalId && (await isGone(AnimalEntity, animalId)) ? itemIdOf('animal', animalId) : subjectOf(change);
}

/**
 * Takes an addition that was taken back out of the queue, with all that hangs on it. Not when others have worked on it, or
 * when it has taken over a deployment that the cloud knows, which is to go with it.
 */
async function withdraw(ended: Subject): Promise<boolean> {
  const addition = await findUnsent((one) => subjectOf(one) === ended);
  if (!addition) return false;
  const queue = await UploadHelp.getList();
  const unmade = queue.flatMap(madeBy);
  const isTakenOver = (entry: UploadQueueEntry) =>
    isEdit(entry) && entry.class === 'DeploymentUpload' && !unmade.includes(subjectOf(entry));
  const hanging = [...(await UploadHelp.getOthers()), ...queue.filter(isTakenOver)];
  if (hanging.some((entry) => isAbout(entry, madeBy(addition)))) return false;
  await UploadHelp.refuse(addition);
  return true;
}

/** Queues a change. What was made offline is one piece of work until it is sent: a later change to it joins its addition. */
export async function queueChange(record: ActionRecord, isSent: boolean): Promise<void> {
  const change: ActionEntry = onlineId(record.toDto(), await UploadHelp.getMappings());
  const ended = await endedBy(change);
  const hasJoined = ended ? await withdraw(ended) : isEdit(change) && (await joinEdit(change));
  if (!hasJoined) await UploadHelp.add(record, isSent);
}

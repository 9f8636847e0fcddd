import { isUnchanged, sharedPart } from '#common/records/edits';
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { AnyItemDto } from '#common/records/items/any-item';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ShareDao } from '#desktop/database/dao/share.dao';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import type {
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
  UploadQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { ItemHelp } from '#desktop/database/help/item.help';
import { RelationQuery } from '#desktop/database/queries/relation.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { SortUtil } from '#desktop/support/sort.util';
import { changedRecord } from './changed-record';
import { type Subject, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';

/** The item as a waiting change leaves it, but for members that are gone since. */
async function changedItem({ target: { target }, id }: ItemQueueEntry, dto: AnyItemDto): Promise<AnyItemDto> {
  const item = await changedRecord(dto, () => ItemDao.get(target, id));
  const kind = ItemHelpGeneric.toMember(target);
  if (!kind || !item.membersIds) return item;
  return { ...item, membersIds: await SelectQuery.id.byKey(ItemHelp.fromString(kind), ['id', item.membersIds]) };
}

async function redoItem(entry: ItemQueueEntry): Promise<void> {
  const { channel, id, dto, queryFlag } = entry;
  const { target } = entry.target;
  if (channel === 'delete') await ItemDao.delete(target, id, queryFlag);
  else if (dto) await ItemDao[channel](target, await changedItem(entry, dto), queryFlag);
}

async function redoShare({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<void> {
  await ShareDao[channel](target, id, shares, keepAccess);
}

async function redoDeployment({ channel, id, dto, confirmAnimalDeletion }: DeploymentQueueEntry): Promise<void> {
  if (channel === 'delete') await DeploymentDao.delete(id, confirmAnimalDeletion);
  // Unjudged: until the later changes are made again, too, it can overlap with what was made after them.
  else if (dto) await DeploymentDao.store(await changedRecord(dto, () => DeploymentDao.get(id)));
}

async function redoOwn(entry: UploadQueueEntry): Promise<void> {
  if (entry.class === 'ItemUpload') await redoItem(entry);
  else if (entry.class === 'ShareUpload') await redoShare(entry);
  else if (entry.class === 'DeploymentUpload') await redoDeployment(entry);
}

/** Other users of a shared database see its rows, too. What they have chosen for themselves alone was not replaced. */
async function redoForOther(entry: UploadQueueEntry): Promise<void> {
  if (entry.class === 'DeploymentUpload') await redoDeployment(entry);
  if (entry.class !== 'ItemUpload' || !entry.dto) return;
  const { id, dto } = entry;
  const { target } = entry.target;
  // The members of a new group can have been replaced.
  const { membersIds } = await changedItem(entry, dto);
  if (entry.channel === 'add' && membersIds) await RelationQuery.add(entry.target, id, membersIds);
  const edit = sharedPart(dto.edit ?? {});
  if (isUnchanged(edit)) return;
  const item = { ...dto, colorRgbCode: undefined, edit };
  // Whoever is to lose access with it has it for now. As this user, it would be taken from the wrong ones.
  await ItemDao.storeUpdate(target, await changedItem(entry, item), false);
}

async function redo(entry: UploadQueueEntry, make: (entry: UploadQueueEntry) => Promise<void>): Promise<void> {
  // What is still to be made was not replaced. If it is gone, a later change has taken it away.
  const isNew = 'channel' in entry && entry.channel === 'add';
  if (isNew && (await SelectQuery.count.byId(entry.target, entry.id)) === 0) return;
  // What is there already, or is no longer allowed, fails here. The cloud will judge it.
  await make(entry).catch(CatchUtil.log(`redo ${entry.class}`));
}

/**
 * Makes everybody's waiting changes once more in the database, the oldest first, where a run has put the cloud's data in
 * their place, or the cloud's answer to a change has done so for one thing. Otherwise the next edit would start from the
 * old state, and undo them in the cloud.
 */
export async function redoWaitingChanges(changed?: Subject): Promise<void> {
  const own = (await UploadHelp.getList()).map((entry) => ({ entry, time: entry.time, make: redoOwn }));
  const others = (await UploadHelp.getOthers()).map((entry) => ({ entry, time: entry.time, make: redoForOther }));
  for (const { entry, make } of SortUtil.asc([...own, ...others], 'time')) {
    if (!changed || subjectOf(entry) === changed) await redo(entry, make);
  }
}

/** The login's share of it: the runs of other users replace what they have in common with this one. */
export async function redoAfterOtherUsers(): Promise<void> {
  const accounts = (await SelectQuery.lazyByKey(UserEntity)).filter(({ passwordHash }) => passwordHash);
  if (accounts.length > 1) await redoWaitingChanges();
}

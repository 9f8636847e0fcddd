import { isUnchanged } from '#common/records/edits';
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
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { changedRecord } from './changed-record';
import { type Subject, subjectOf } from './entry-subjects';
import { UploadHelp } from './upload.help';

async function redoItem({ channel, target: { target }, id, dto, queryFlag }: ItemQueueEntry): Promise<void> {
  if (channel === 'delete') await ItemDao.delete(target, id, queryFlag);
  else if (dto) await ItemDao[channel](target, await changedRecord(dto, () => ItemDao.get(target, id)), queryFlag);
}

async function redoShare({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<void> {
  await ShareDao[channel](target, id, shares, keepAccess);
}

async function redoDeployment({ channel, id, dto, confirmAnimalDeletion }: DeploymentQueueEntry): Promise<void> {
  if (channel === 'delete') await DeploymentDao.delete(id, confirmAnimalDeletion);
  // Unjudged: until the later changes are made again, too, it can overlap with what was made after them.
  else if (dto) await DeploymentDao.store(await changedRecord(dto, () => DeploymentDao.get(id)));
}

/** Notes and colours are each user's own, and have not been replaced. */
async function redoForOther(entry: UploadQueueEntry): Promise<void> {
  if (!('dto' in entry) || !('channel' in entry) || entry.channel !== 'update' || !entry.dto?.edit) return;
  const { label, colorRgbCode, ...edit } = entry.dto.edit;
  if (entry.class === 'DeploymentUpload') await redoDeployment({ ...entry, dto: { ...entry.dto, edit } });
  else if (!isUnchanged(edit)) {
    const { target } = entry.target;
    const item = { ...entry.dto, colorRgbCode: undefined, edit };
    await ItemDao.storeUpdate(target, await changedRecord(item, () => ItemDao.get(target, entry.id)), entry.queryFlag);
  }
}

/**
 * Other users of a shared database see its rows, too. The cloud's data take the place of their waiting changes, in one
 * thing after a change to it, and in all after a run.
 */
export async function redoChangesOfOthers(changed?: Subject): Promise<void> {
  for (const entry of await UploadHelp.getOthers()) {
    if (changed && subjectOf(entry) !== changed) continue;
    await redoForOther(entry).catch(CatchUtil.log(`redo ${entry.class} of another user`));
  }
}

/**
 * Makes the signed-in user's waiting changes once more in the database, where a run has put the cloud's data in their
 * place. Otherwise the next edit would start from the old state, and undo them in the cloud.
 */
export async function redoWaitingChanges(): Promise<void> {
  for (const entry of await UploadHelp.getList()) {
    const redone =
      entry.class === 'ItemUpload'
        ? redoItem(entry)
        : entry.class === 'ShareUpload'
          ? redoShare(entry)
          : entry.class === 'DeploymentUpload' && redoDeployment(entry);
    // What is there already, or is no longer allowed, fails here. The cloud will judge it.
    if (redone) await redone.catch(CatchUtil.log(`redo ${entry.class}`));
  }
  await redoChangesOfOthers();
}

/** The login's share of it: the runs of other users replace what they have in common with this one. */
export async function redoAfterOtherUsers(): Promise<void> {
  const accounts = (await SelectQuery.lazyByKey(UserEntity)).filter(({ passwordHash }) => passwordHash);
  if (accounts.length > 1) await redoWaitingChanges();
}

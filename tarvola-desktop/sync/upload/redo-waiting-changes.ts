import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ShareDao } from '#desktop/database/dao/share.dao';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import type {
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { changedRecord } from './changed-record';
import { UploadHelp } from './upload.help';

async function redoItem({ channel, target: { target }, id, dto, queryFlag }: ItemQueueEntry): Promise<void> {
  if (channel === 'delete') await ItemDao.delete(target, id, queryFlag);
  else if (dto) {
    const { edit, ...item } = dto;
    await ItemDao[channel](target, await changedRecord(item, edit, () => ItemDao.get(target, id)), queryFlag);
  }
}

async function redoShare({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<void> {
  await ShareDao[channel](target, id, shares, keepAccess);
}

async function redoDeployment({ channel, id, dto, confirmAnimalDeletion }: DeploymentQueueEntry): Promise<void> {
  if (channel === 'delete') await DeploymentDao.delete(id, confirmAnimalDeletion);
  else if (dto) {
    const { edit, ...deployment } = dto;
    const current = await changedRecord(deployment, edit, () => DeploymentDao.get(id));
    await DeploymentDao[channel](current, confirmAnimalDeletion);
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
}

/** The login's share of it: the runs of other users replace what they have in common with this one. */
export async function redoAfterOtherUsers(): Promise<void> {
  const accounts = (await SelectQuery.lazyByKey(UserEntity)).filter(({ id }) => id);
  if (accounts.length > 1) await redoWaitingChanges();
}

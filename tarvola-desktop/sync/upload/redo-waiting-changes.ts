import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ShareDao } from '#desktop/database/dao/share.dao';
import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { DeploymentEntity } from '#desktop/database/entities/items/deployment.entity';
import { applyEdits } from '#desktop/database/entities/uploads/edited-record';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import type {
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { ItemHelp } from '#desktop/database/help/item.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { onlineId } from './online-ids';
import { UploadHelp } from './upload.help';

async function redoItem({ channel, target: { target }, id, dto, queryFlag }: ItemQueueEntry): Promise<void> {
  if (channel === 'delete') await ItemDao.delete(target, id, queryFlag);
  else if (dto) await ItemDao[channel](target, await applyEdits(dto, () => ItemDao.get(target, id)), queryFlag);
}

async function redoShare({ channel, target: { target }, id, shares = [], keepAccess }: ShareQueueEntry): Promise<void> {
  await ShareDao[channel](target, id, shares, keepAccess);
}

async function redoDeployment({ channel, id, dto, confirmAnimalDeletion }: DeploymentQueueEntry): Promise<void> {
  if (channel === 'delete') await DeploymentDao.delete(id, confirmAnimalDeletion);
  else if (dto) {
    await DeploymentDao[channel](await applyEdits(dto, () => DeploymentDao.get(id)), confirmAnimalDeletion);
  }
}

/** After a broken run, the database has what was made offline only under its offline number. */
async function isReplaced({ kind, onlineId: id, isOneWay }: IdMapping): Promise<boolean> {
  const rowClass = kind === 'deployment' ? DeploymentEntity : ItemHelp.fromString(kind);
  return Boolean(isOneWay) && (await SelectQuery.count.byId(rowClass, id)) > 0;
}

/**
 * Makes the signed-in user's waiting changes once more in the database, where a run has put the cloud's data in their
 * place. Otherwise the next edit would start from the old state, and undo them in the cloud.
 */
export async function redoWaitingChanges(): Promise<void> {
  const waiting = await UploadHelp.getList();
  if (waiting.length === 0) return;
  for (const mapping of (await UploadHelp.getMappings()).toReversed()) {
    if (await isReplaced(mapping)) continue;
    onlineId(waiting, { ...mapping, offlineId: mapping.onlineId, onlineId: mapping.offlineId });
  }
  for (const entry of waiting) {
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

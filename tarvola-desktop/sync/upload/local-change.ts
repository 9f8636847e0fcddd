/*
 * Applies one queue entry to the local tables and hands back what the DAO returns. Items and
 * deployments share a path: a deletion ends early with undefined, an edit is first turned into a
 * full record by changedRecord, and isJudged picks the DAO method that writes it. Shares take no
 * such flag and may be written twice, depending on the cloud's answer.
 */
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ShareDto } from '#common/records/items/share';
import { DeploymentDao } from '#desktop/database/dao/deployment.dao';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ShareDao } from '#desktop/database/dao/share.dao';
import type {
  DeploymentQueueEntry,
  ItemQueueEntry,
  ShareQueueEntry,
} from '#desktop/database/entities/uploads/upload-queue-entry';
import { changedRecord } from './changed-record';

/** What changes do to the database. One that the cloud has judged, or will judge, is stored as it is. */
export const LocalChange = {
  async item(entry: ItemQueueEntry, isJudged: boolean): Promise<AnyItemDto | undefined> {
    const { channel, id, dto, queryFlag } = entry;
    const { target } = entry.target;
    if (channel === 'delete') await ItemDao.delete(target, id, queryFlag);
    if (channel === 'delete' || !dto) return undefined;
    // An added item is written straight from its dto, without the lookup by id that an edit goes
    // through below.
    if (channel === 'add') return ItemDao[isJudged ? 'store' : 'add'](target, dto, queryFlag);
    const changed = await changedRecord(dto, () => ItemDao.get(target, id));
    return ItemDao[isJudged ? 'storeUpdate' : 'update'](target, changed, queryFlag);
  },

  async deployment(entry: DeploymentQueueEntry, isJudged: boolean): Promise<DeploymentDto | undefined> {
    const { channel, id, dto, confirmAnimalDeletion } = entry;
    if (channel === 'delete') await DeploymentDao.delete(id, confirmAnimalDeletion);
    if (channel === 'delete' || !dto) return undefined;
    const changed = await changedRecord(dto, () => DeploymentDao.get(id));
    // Deletions have returned by now, so channel names the DAO method; once judged, additions and
    // edits both go through store.
    return DeploymentDao[isJudged ? 'store' : channel](changed, confirmAnimalDeletion);
  },

  async share(entry: ShareQueueEntry & { dto?: ShareDto[] }): Promise<ShareDto[]> {
    const { channel, target, id, shares = [], keepAccess, dto: answer } = entry;
    const stored = await ShareDao[channel](target.target, id, shares, keepAccess);
    // The cloud may have given the role also to a user who had another one, as to one who has asked for more.
    const isGiven = ({ email, role }: ShareDto) =>
      answer?.some((share) => share.email === email.toLowerCase() && share.role === role);
    // If two shares are added and the answer lists one with the requested role, that one is
    // updated again; without an answer, none is.
    const given = channel === 'add' ? shares.filter(isGiven) : [];
    return given.length > 0 ? ShareDao.update(target.target, id, given) : stored;
  },
};

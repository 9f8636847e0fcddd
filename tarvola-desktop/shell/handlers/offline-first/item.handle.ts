/*
 * Serves the item channels, for animals, devices and groups alike, with the kind of item as the
 * first argument. Additions, edits and deletions can wait for the cloud and go through
 * `ActionHelp.upload`. Changes of ownership, activation and refused share requests cannot wait:
 * they go to the cloud first and then to `ItemDao`, inside `ActionHelp.outsideRuns`, so that no
 * replacing run comes between the two steps.
 */
import { type Edit, isUnchanged } from '#common/records/edits';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { RequestedShareDto } from '#common/records/items/share';
import { Check } from '#desktop/database/checks/check';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { Lib } from '#desktop/support/lib';
import { UserItemApi } from '#desktop/sync/clients/user-item.api';
import { WebItemApi } from '#desktop/sync/clients/web-item.api';
import { LocalChange } from '#desktop/sync/upload/local-change';
import { UserUploadSync } from '#desktop/sync/upload/user-upload.sync';
import { HandleHelp } from '../handle.help';
import { ActionHelp } from './action.help';
import { withTarget } from '../with-target';

export class ItemHandle {
  /** The two switches of a collar's synchronisation are among the shared handlers. */
  static set(): void {
    HandleHelp.do('item', 'getAll', withTarget(ItemDao.getAll));
    HandleHelp.do('item', 'get', withTarget(ItemDao.get));
    HandleHelp.do('item', 'add', withTarget(add));
    HandleHelp.do('item', 'delete', withTarget(remove));
    HandleHelp.do('item', 'update', withTarget(update));
    ItemHandle.setPermissionRequestHandlers();
    HandleHelp.direct('getAnimalSpecies', ItemDao);
    HandleHelp.do('item', 'passOwnership', withTarget(ActionHelp.outsideRuns(passOwnership)));
    ItemHandle.setDeviceActivationHandlers('activateDevices');
    ItemHandle.setDeviceActivationHandlers('deactivateDevices');
    HandleHelp.direct('getDashboardCollars', ItemDao);
  }

  private static setPermissionRequestHandlers(): void {
    const { requestPermission, withdrawRequestedShares } = UserItemApi;
    HandleHelp.do('item', 'requestPermission', withTarget(HandleHelp.toOnlineOnly(requestPermission)));
    // Offline the answer is an empty list instead of an error, so an empty result does not prove
    // that there are no requests.
    HandleHelp.do(
      'item',
      'getMyRequestedShares',
      withTarget((target) => (Lib.offline ? [] : UserItemApi.getMyRequestedShares(target))),
    );
    HandleHelp.do('item', 'denyRequestedShares', withTarget(ActionHelp.outsideRuns(denyRequestedShares)));
    HandleHelp.do('item', 'withdrawRequestedShares', withTarget(HandleHelp.toOnlineOnly(withdrawRequestedShares)));
  }

  private static setDeviceActivationHandlers(channel: 'activateDevices' | 'deactivateDevices'): void {
    // The database follows only after the cloud has agreed. If the request fails, the rejection
    // skips the second step and the local state stays as it was.
    const change = async (target: ItemTarget, ids: number[], confirmChanges?: boolean, confirmFee?: boolean) => {
      await HandleHelp.onlineOnly(() => WebItemApi[channel](target, ids, confirmChanges, confirmFee));
      await ItemDao[channel](target, ids);
    };
    HandleHelp.do('item', channel, withTarget(ActionHelp.outsideRuns(change)));
  }
}

/** Devices are registered and changed for all who see them. */
const clientOf = (target: ItemTarget) => (ItemHelp.isDevice(target) ? WebItemApi : UserItemApi);

/**
 * The client is picked from `current`, the change as it is when its turn comes, and not from the
 * one that was asked for.
 */
const upload = (change: ItemUploadEntity) =>
  ActionHelp.upload(
    change.toDto(),
    (current) => UserUploadSync.item(current, clientOf(current.target.target)),
    LocalChange.item,
  );

/**
 * Zeros stand for numbers not given yet, while an id that came with the item is kept. An animal
 * 'Nova' with id null starts as 0, and so do its deployment and that deployment's `animalId`;
 * offline, `ActionHelp` then gives free numbers to both and links them.
 */
async function add(target: ItemTarget, item: NewItemDto, shareWithCollarUsers?: boolean): Promise<AnyItemDto> {
  const id = item.id ?? 0;
  const deployments = item.deployments?.map((deployment) => ({ ...deployment, id: 0, animalId: 0 }));
  return Check.found(
    await upload(new ItemUploadEntity('add', target, id, { ...item, id, deployments }, shareWithCollarUsers)),
  );
}

/**
 * The last argument of the entity means something else for each channel: sharing with the collar's
 * users for an addition, removing access for an edit, keeping it for a deletion. Code that reads
 * it has to look at the channel first.
 */
async function update(target: ItemTarget, item: AnyItemDto, removeAccess?: boolean, edit?: Edit): Promise<AnyItemDto> {
  if (isUnchanged(edit)) return item;
  return Check.found(await upload(new ItemUploadEntity('update', target, item.id, { ...item, edit }, removeAccess)));
}

async function remove(target: ItemTarget, itemId: number, keepAccess?: boolean): Promise<void> {
  // The record is left out here; `ActionHelp` adds the name, deployments and members from the
  // database while the row still exists.
  await upload(new ItemUploadEntity('delete', target, itemId, undefined, keepAccess));
}

async function denyRequestedShares(target: ItemTarget, requests: RequestedShareDto[]): Promise<RequestedShareDto[]> {
  const remaining = await HandleHelp.onlineOnly(() => UserItemApi.denyRequestedShares(target, requests));
  // The DAO gets both the denied requests and those that the cloud says remain, and the caller
  // gets the latter.
  await ItemDao.denyRequestedShares(target, requests, remaining);
  return remaining;
}

async function passOwnership(
  target: ItemTarget,
  id: number,
  newOwnerEmail: string,
  newSelfRole?: ShareRole,
): Promise<unknown> {
  // The caller receives the cloud's answer; the local step is awaited, so its failure still
  // reaches the caller although the cloud has already made the change.
  const answer = await HandleHelp.onlineOnly(() => UserItemApi.passOwnership(target, id, newOwnerEmail, newSelfRole));
  await ItemDao.passOwnership(target, id, newOwnerEmail, newSelfRole);
  return answer;
}

import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { type Edit, isUnchanged } from '#common/records/edits';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { RequestedShareDto } from '#common/records/items/share';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { Lib } from '#desktop/support/lib';
import { UserItemApi } from '#desktop/sync/clients/user-item.api';
import { WebItemApi } from '#desktop/sync/clients/web-item.api';
import { changedRecord } from '#desktop/sync/upload/changed-record';
import { type Subject, subject } from '#desktop/sync/upload/entry-subjects';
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
    HandleHelp.do('item', 'passOwnership', withTarget(passOwnership));
    ItemHandle.setDeviceActivationHandlers('activateDevices');
    ItemHandle.setDeviceActivationHandlers('deactivateDevices');
    HandleHelp.direct('getDashboardCollars', ItemDao);
  }

  private static setPermissionRequestHandlers(): void {
    const { requestPermission, withdrawRequestedShares } = UserItemApi;
    HandleHelp.do('item', 'requestPermission', withTarget(HandleHelp.toOnlineOnly(requestPermission)));
    HandleHelp.do(
      'item',
      'getMyRequestedShares',
      withTarget((target) => (Lib.offline ? [] : UserItemApi.getMyRequestedShares(target))),
    );
    HandleHelp.do('item', 'denyRequestedShares', withTarget(denyRequestedShares));
    HandleHelp.do('item', 'withdrawRequestedShares', withTarget(HandleHelp.toOnlineOnly(withdrawRequestedShares)));
  }

  private static setDeviceActivationHandlers(channel: 'activateDevices' | 'deactivateDevices'): void {
    const change = async (target: ItemTarget, ids: number[], confirmChanges?: boolean, confirmFee?: boolean) => {
      await HandleHelp.onlineOnly(() => WebItemApi[channel](target, ids, confirmChanges, confirmFee));
      await ItemDao[channel](target, ids);
    };
    HandleHelp.do('item', channel, withTarget(change));
  }
}

function clientOf(target: ItemTarget, action: 'add' | 'update'): Pick<typeof UserItemApi, 'get' | 'add' | 'update'> {
  return ItemHelp.isWebApi(target, action) ? WebItemApi : UserItemApi;
}

/** The group's members that a change names. */
function members(target: ItemTarget, ids: readonly number[] = []): Subject[] {
  const memberTarget = ItemHelpGeneric.toMember(target);
  return memberTarget ? ids.map((id) => subject(memberTarget, id)) : [];
}

function add(target: ItemTarget, item: NewItemDto, shareWithCollarUsers?: boolean): Promise<AnyItemDto> {
  return ActionHelp.upload({
    subjects: members(target, item.membersIds),
    cloud: () => clientOf(target, 'add').add(target, item, shareWithCollarUsers),
    accepted: (dto) => ItemDao.store(target, dto, shareWithCollarUsers),
    offline: async () => {
      const dto = await ActionHelp.offlineItem(target, item);
      const added = await ItemDao.add(target, dto, shareWithCollarUsers);
      return [added, new ItemUploadEntity('add', target, dto.id, dto, shareWithCollarUsers)];
    },
  });
}

function update(target: ItemTarget, item: AnyItemDto, removeAccess?: boolean, edit?: Edit): Promise<AnyItemDto> {
  const { id } = item;
  if (isUnchanged(edit)) return ItemDao.get(target, id);
  const client = clientOf(target, 'update');
  return ActionHelp.upload({
    subjects: [subject(target, id), ...members(target, edit ? edit.addedMembers : item.membersIds)],
    cloud: async () =>
      client.update(target, await changedRecord(item, edit, () => client.get(target, id)), removeAccess),
    accepted: (dto) => ItemDao.storeUpdate(target, dto, removeAccess),
    offline: async () => {
      const changed = await changedRecord(item, edit, () => ItemDao.get(target, id));
      const waiting = new ItemUploadEntity('update', target, id, { ...item, edit }, removeAccess);
      return [await ItemDao.update(target, changed, removeAccess), waiting];
    },
  });
}

function remove(target: ItemTarget, id: number, keepAccess?: boolean): Promise<void> {
  return ActionHelp.uploadAsSent(
    subject(target, id),
    () => UserItemApi.delete(target, id),
    () => ItemDao.delete(target, id, keepAccess),
    () => new ItemUploadEntity('delete', target, id, undefined, keepAccess),
  );
}

async function denyRequestedShares(target: ItemTarget, requests: RequestedShareDto[]): Promise<RequestedShareDto[]> {
  const remaining = await HandleHelp.onlineOnly(() => UserItemApi.denyRequestedShares(target, requests));
  await ItemDao.denyRequestedShares(target, requests, remaining);
  return remaining;
}

async function passOwnership(
  target: ItemTarget,
  id: number,
  newOwnerEmail: string,
  newSelfRole?: ShareRole,
): Promise<unknown> {
  const answer = await HandleHelp.onlineOnly(() => UserItemApi.passOwnership(target, id, newOwnerEmail, newSelfRole));
  await ItemDao.passOwnership(target, id, newOwnerEmail, newSelfRole);
  return answer;
}

import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import { withEdits } from '#common/records/edits';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { RequestedShareDto } from '#common/records/items/share';
import { ItemDao } from '#desktop/database/dao/item.dao';
import { AnimalEntity } from '#desktop/database/entities/items/animal.entity';
import { type EditedRecord, noteEdits } from '#desktop/database/entities/uploads/edited-record';
import { ItemUploadEntity } from '#desktop/database/entities/uploads/item-upload.entity';
import { ItemHelp } from '#desktop/database/help/item.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { Lib } from '#desktop/support/lib';
import { UserItemApi } from '#desktop/sync/clients/user-item.api';
import { WebItemApi } from '#desktop/sync/clients/web-item.api';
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

function add(target: ItemTarget, item: NewItemDto, shareWithCollarUsers?: boolean): Promise<AnyItemDto> {
  return ActionHelp.upload({
    cloud: () => clientOf(target, 'add').add(target, item, shareWithCollarUsers),
    offline: () => ActionHelp.offlineItem(target, item),
    store: (dto) => ItemDao.add(target, dto, shareWithCollarUsers),
    queueRecord: (dto) => new ItemUploadEntity('add', target, dto.id, dto, shareWithCollarUsers),
  });
}

/** The page may have known the item as it was before the change that has just been stored. */
async function noteChanges(
  target: ItemTarget,
  item: AnyItemDto,
  former?: AnyItemDto,
): Promise<EditedRecord<AnyItemDto>> {
  const stored = await ItemDao.get(target, item.id);
  // A colour that only the page has drawn is stored with the first edit.
  const { colorRgbCode } = item;
  const edited = former ? { colorRgbCode, ...withEdits(stored, former, item) } : item;
  return noteEdits(stored, edited, [
    'name',
    'description',
    'label',
    'colorRgbCode',
    'collarId',
    ...AnimalEntity.editableFields(),
    // A record without a member list leaves the members as they are.
    ...(item.membersIds === undefined ? [] : (['membersIds'] as const)),
  ]);
}

/** A colleague may have given the group a member that this computer hears of with the next synchronisation. */
async function withKnownMembers(target: ItemTarget, { membersIds, ...item }: AnyItemDto): Promise<AnyItemDto> {
  const memberTarget = ItemHelpGeneric.toMember(target);
  if (!memberTarget || !membersIds?.length) return { ...item, membersIds };
  const known = new Set(await SelectQuery.share.ownIds(memberTarget));
  const members = membersIds.filter((id) => known.has(id));
  // An empty list would end the group.
  return members.length > 0 ? { ...item, membersIds: members } : item;
}

function update(
  target: ItemTarget,
  item: AnyItemDto,
  removeAccess?: boolean,
  former?: AnyItemDto,
): Promise<AnyItemDto> {
  const client = clientOf(target, 'update');
  const readCurrent = () => client.get(target, item.id);
  return ActionHelp.upload<EditedRecord<AnyItemDto>, AnyItemDto>({
    subject: `${target} ${item.id}`,
    cloud: async () => {
      const merged = await ActionHelp.merge(item, noteChanges(target, item, former), readCurrent);
      return client.update(target, merged, removeAccess);
    },
    offline: () => noteChanges(target, item, former),
    store: async ({ formerly, ...dto }) => {
      const isAnswer = formerly === undefined;
      return ItemDao.update(target, isAnswer ? await withKnownMembers(target, dto) : dto, removeAccess);
    },
    queueRecord: (dto) => new ItemUploadEntity('update', target, item.id, dto, removeAccess),
  });
}

function remove(target: ItemTarget, id: number, keepAccess?: boolean): Promise<void> {
  return ActionHelp.uploadAsSent(
    `${target} ${id}`,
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

/*
 * Keeps animals, devices and groups in the local database, where one item is spread over a general
 * row, a row of its own kind, its shares and, by kind, last data, deployments or member relations.
 * `add`, `update` and `delete` first judge the user's rights and then use the same inner steps as
 * `store`, `storeUpdate` and `deleteItem`, which do not judge them. Steps that touch several of
 * these tables run in a transaction. Adding and changing end by reading the item again, so callers
 * get the stored state. Changes to a group's members also spread to the shares of those members.
 */
import { ItemHelpGeneric, type MemberTarget } from '#common/channel/item-help-generic';
import type { ComType, NetworkStatus } from '#common/records/enumerations/airtime';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { AnimalSpeciesDto } from '#common/records/items/animal';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { CollarDashboardDto } from '#common/records/items/dashboard';
import type { GroupDto } from '#common/records/items/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { Lib } from '#desktop/support/lib';
import { Check } from '../checks/check';
import { DeviceEntity } from '../entities/catalogue/device.entity';
import { AnimalSpeciesEntity } from '../entities/items/animal-species.entity';
import { AnimalEntity } from '../entities/items/animal.entity';
import { DeploymentEntity } from '../entities/items/deployment.entity';
import { ItemEntity } from '../entities/items/item.entity';
import { ShareEntity } from '../entities/items/share.entity';
import { fromJson, toJson } from '../entities/json-column';
import { ItemHelp } from '../help/item.help';
import { RoleHelp } from '../help/role.help';
import { LibService } from '../lib.service';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { RelationQuery } from '../queries/relation.query';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';
import { InsertCustomQuery } from '../queries/write/insert-custom.query';
import { groupsHolding, memberIdsOf, memberTargetOf } from './groups';
import { ShareDao } from './share.dao';

/** Animals, devices and groups. It keeps the rows of an item together, and never calls the cloud. */
export class ItemDao {
  /**
   * The queries take the flag the other way round: the default `false` reaches them as `true`.
   */
  static async getAll(target: ItemTarget, withParameter = false): Promise<AnyItemDto[]> {
    switch (target) {
      case 'collar':
        return SelectQuery.dto.ownCollars(!withParameter);
      case 'dropOff':
        return SelectQuery.dto.ownDropOffs(!withParameter);
      default:
        return SelectQuery.dto.ownItems(target, !withParameter);
    }
  }

  static getDashboardCollars(): Promise<CollarDashboardDto[]> {
    return SelectQuery.dto.dashboardCollars();
  }

  static getAnimalSpecies(): Promise<AnimalSpeciesDto[]> {
    return SelectQuery.dto.all(AnimalSpeciesEntity);
  }

  static async get(target: ItemTarget, id: number): Promise<AnyItemDto> {
    Check.id(id);
    // The right is checked before the read, so an unknown id is answered as `unauthorized`, like a
    // foreign one.
    await Check.role.own(target, id, 'ANIMAL_READER');
    return Check.found(await stored(target, id));
  }

  static async add(
    target: ItemTarget,
    dto: AnyItemDto,
    shareAnimalWithDeployedCollarUsers?: boolean,
  ): Promise<AnyItemDto> {
    // Duplicates have to be refused here: `addItem` leaves existing rows alone and would pass over
    // a second registration without an error.
    await Check.item.add(target, dto);
    return ItemDao.store(target, dto, shareAnimalWithDeployedCollarUsers);
  }

  /** Stores a new item that the cloud has accepted, and which needs no other judgement. */
  static async store(
    target: ItemTarget,
    dto: AnyItemDto,
    shareAnimalWithDeployedCollarUsers?: boolean,
  ): Promise<AnyItemDto> {
    // The record is spread last, so a role that it brings wins over the maker's default.
    const complete = { role: Check.item.makersRole(target), ...dto };
    await ItemDao.addItem(target, complete, shareAnimalWithDeployedCollarUsers);
    return Check.found(await stored(target, dto.id));
  }

  /** Rows that exist already stay as they are. */
  static addItem(target: ItemTarget, dto: AnyItemDto, shareAnimalWithDeployedCollarUsers?: boolean): Promise<void> {
    const itemClass = ItemHelp.fromString(target);
    // One transaction for all rows, so that a failure halfway leaves no part of the item behind.
    return LibService.transaction(async () => {
      if (ItemHelp.hasLastData(target)) {
        await InsertQuery.do(ItemHelp.toLastData(target).fromId(dto.id));
      }
      if (ItemHelp.isDevice(target)) {
        // Works on the record itself, and so must come before the rows below are built from it. A
        // trap with a firmware version that this computer does not know can thus still be stored.
        await InsertCustomQuery.removeUnknownVersionIds([dto]);
        await InsertQuery.do(DeviceEntity.fromDto(target, dto));
      }
      await InsertQuery.do(ItemEntity.fromDto(target, dto));
      await InsertQuery.do(ShareEntity.fromItemDto(target, dto));
      await InsertQuery.do(itemClass.fromDto(dto));
      if (ItemHelp.isGroup(target)) {
        await RelationQuery.add(itemClass, dto.id, dto.membersIds ?? []);
      }
      if (target === 'animal') {
        // The deployments get the id of the animal being added, whatever they carry themselves.
        const deployments = (dto.deployments ?? []).map((deployment) => ({ ...deployment, animalId: dto.id }));
        await InsertQuery.do(DeploymentEntity.fromDtos(deployments));
        // Without the flag the loop runs over an empty list, and the collars' users get no share
        // in the animal.
        for (const { collarId } of shareAnimalWithDeployedCollarUsers ? deployments : []) {
          await shareWithCollarUsers(dto.id, collarId);
        }
      }
    });
  }

  /** Whoever sees an item may set their own label and colour; the rest changes only for those who manage it. */
  static async update(target: ItemTarget, dto: AnyItemDto, removeAccess = true): Promise<AnyItemDto> {
    // The optional access lets an absent record fail in the id check, like a bad id, instead of
    // with a type error.
    Check.id(dto?.id);
    await Check.role.own(target, dto.id, 'ANIMAL_READER');
    // The right to manage is handed over as a function, because `change` asks for it only after it
    // has saved the user's own label and colour. A refusal here would otherwise cost a reader
    // those as well.
    return change(target, dto, removeAccess, () => Check.item.canUpdate(target, dto));
  }

  /** Stores a changed item as the cloud has answered it, which has judged the change. */
  static storeUpdate(target: ItemTarget, dto: AnyItemDto, removeAccess = true): Promise<AnyItemDto> {
    return change(target, dto, removeAccess, async () => true);
  }

  /** A record without a member list changes nothing. Taking out the last members deletes the group. */
  static async updateMembers(target: ItemTarget, { id, membersIds }: GroupDto, removeAccess: boolean): Promise<void> {
    // An absent list and an empty one differ: `undefined` leaves the members alone, while `[]`
    // takes out all of them.
    if (membersIds === undefined) {
      return;
    }
    const before = new Set(await memberIdsOf(target, id));
    if (!membersIds?.length) {
      // A group that was empty before stays, so that it can still be renamed; only the step from
      // some members to none deletes it.
      return before.size > 0 ? ItemDao.deleteItem(target, id, removeAccess) : undefined;
    }
    // With members 1, 2, 3 before and 2, 3, 4 after, 1 is removed and 4 is added, while 2 and 3
    // keep their relations and shares. Number 4 is added only if this computer has that item.
    const after = new Set(membersIds);
    const removed = [...before.difference(after)];
    // A colleague may have given the group a member that this computer hears of with the next synchronisation.
    const added = await SelectQuery.id.byKey(ItemHelp.fromString(memberTargetOf(target)), [
      'id',
      [...after.difference(before)],
    ]);
    await RelationQuery.remove(ItemHelp.fromString(target), id, removed);
    await RelationQuery.add(ItemHelp.fromString(target), id, added);
    // Access is withdrawn on request only, but the shares for new members are always given.
    if (removeAccess) {
      await ItemDao.deleteMemberShares(target, id, removed);
    }
    await ItemDao.addMemberShares(target, id, added);
  }

  /** Takes the members away from the group's other users, its owner excepted. */
  static async deleteMemberShares(groupTarget: ItemTarget, id: number, memberIds: readonly number[]): Promise<void> {
    const memberTarget = memberTargetOf(groupTarget);
    const shares = await SelectQuery.share.otherById(groupTarget, id);
    for (const share of shares.filter(({ role }) => role !== 'OWNER')) {
      await ShareDao.deleteMemberShares(memberTarget, memberIds, share.toDto());
    }
  }

  /**
   * Gives the listed members to the group's other users. The owner is included here, unlike in the
   * removal above.
   */
  static async addMemberShares(groupTarget: ItemTarget, id: number, memberIds: readonly number[]): Promise<void> {
    for (const share of await SelectQuery.share.otherById(groupTarget, id)) {
      await ShareDao.addMemberShares(memberTargetOf(groupTarget), memberIds, share.toDto());
    }
  }

  /** Devices are never deleted here. */
  static async delete(target: ItemTarget, id: number, keepAccess?: boolean): Promise<void> {
    Check.id(id);
    if (target === 'animal') {
      return ItemDao.deleteAnimal(id);
    }
    // Refuses devices outright, before any role is looked at, so not even an owner gets past it.
    Check.authorized(ItemHelp.isGroup(target));
    await Check.role.own(target, id, 'OWNER');
    // The flag turns round: when `keepAccess` is left out, the group's other users also lose the
    // members.
    await ItemDao.deleteItem(target, id, !keepAccess);
  }

  /** Anybody but the animal's data manager removes the deployments of their own collars, and the animal with the last. */
  static async deleteAnimal(id: number): Promise<void> {
    if (await Check.role.isOwn('animal', id, 'DATA_MANAGER')) {
      return ItemDao.deleteItem('animal', id);
    }
    const deployments = await SelectQuery.lazyByKey(DeploymentEntity, ['animalId', id]);
    const managed = new Set(await SelectQuery.share.ownIds('collar', ...RoleHelp.allHigher('READER')));
    const ids = deployments.filter(({ collarId }) => managed.has(collarId)).map((deployment) => deployment.id);
    // Must come before the comparison of lengths. For an animal without deployments both lengths
    // are 0, which would count as all of them and delete the animal for somebody without the
    // right.
    Check.authorized(ids.length > 0);
    // With two deployments of which one is on the user's collar, only that one goes. When both
    // are, the animal goes with them.
    await (ids.length === deployments.length
      ? ItemDao.deleteItem('animal', id)
      : DeleteQuery.byId(DeploymentEntity, ids));
  }

  /** Deletes the item for all users, without any check. */
  static deleteItem(target: ItemTarget, id: number, removeAccess = false): Promise<void> {
    // The order matters for groups: `removeMembers` reads the group's relations and shares to find
    // whose access to withdraw, so it has to run before the shares are deleted. The transaction
    // keeps a failure from leaving half an item.
    return LibService.transaction(async () => {
      await DeleteQuery.deployment(target, id);
      if (ItemHelp.isGroup(target)) {
        await ItemDao.removeMembers(target, id, removeAccess);
      }
      if (ItemHelpGeneric.isMember(target)) {
        await ItemDao.removeGroups(target, id);
      }
      await DeleteQuery.byId(ItemHelp.fromString(target), id);
      await DeleteQuery.lastData(target, id);
      await DeleteQuery.shares(target, id);
      await DeleteQuery.item(target, id);
    });
  }

  static async removeMembers(groupTarget: ItemTarget, id: number, removeAccess: boolean): Promise<void> {
    // The ids are read first, because they cannot be found any more once the relations are gone.
    const memberIds = await memberIdsOf(groupTarget, id);
    if (removeAccess) {
      await ItemDao.deleteMemberShares(groupTarget, id, memberIds);
    }
    await RelationQuery.remove(ItemHelp.fromString(groupTarget), id, memberIds);
  }

  static async removeGroups(target: MemberTarget, memberId: number): Promise<void> {
    // Only the relation is removed. A group that loses its last member this way stays, empty.
    for (const { groupClass, id } of await groupsHolding(target, [memberId])) {
      await RelationQuery.remove(groupClass, id, memberId);
    }
  }

  /** Without a new role of their own, the former owner loses the item. */
  static async passOwnership(
    target: ItemTarget,
    id: number,
    newOwnerEmail: string,
    newSelfRole?: ShareRole,
  ): Promise<void> {
    await Check.role.own(target, id, 'OWNER');
    // No role at all is allowed and means giving the item up. A given role must be a known one,
    // and `OWNER` is excluded because there would then be two owners.
    Check.authorized(!newSelfRole || (RoleHelp.isValue(newSelfRole) && newSelfRole !== 'OWNER'));
    await LibService.transaction(async () => {
      // Both shares change together or not at all, so a failure cannot leave the item with two
      // owners. The new owner's share is updated, not created, so it has to exist already.
      await UpdateQuery.shareFromDto(target, { email: newOwnerEmail, role: 'OWNER' }, id);
      await (newSelfRole
        ? UpdateQuery.shareFromDto(target, { email: Lib.userEmail, role: newSelfRole }, id)
        : DeleteQuery.userShare(target, id, Lib.userEmail));
    });
  }

  static activateDevices(target: ItemTarget, deviceIds: readonly number[]): Promise<void> {
    return changeAirtime(target, deviceIds, 'ACTIVATED', ['GLOBALSTAR']);
  }

  static deactivateDevices(target: ItemTarget, deviceIds: readonly number[]): Promise<void> {
    // GSM is listed here but not for activation, so activating a GSM device changes nothing and
    // leaves an earlier request in place.
    return changeAirtime(target, deviceIds, 'DEACTIVATED', ['GLOBALSTAR', 'GSM']);
  }

  static updateRequestedShares(target: ItemTarget, id: number, requests: readonly RequestedShareDto[]): Promise<void> {
    // Replaces the whole stored list, so callers must pass every request that is to stay open.
    return UpdateQuery.byId(ItemEntity, { requestedShares: toJson(requests) }, ItemHelp.toItemId(target, id));
  }

  static async removeRequestedSharesByEmail(target: ItemTarget, id: number, emails: readonly string[]): Promise<void> {
    const item = await SelectQuery.oneById(ItemEntity, ItemHelp.toItemId(target, id));
    // Without a stored list there is nothing to answer, and no row is written.
    const requests = fromJson<RequestedShareDto[]>(item?.requestedShares);
    if (requests) {
      // Addresses are compared in lower case on both sides. A request without an address matches
      // none of them and therefore stays open.
      const answered = new Set<string | undefined>(emails.map((email) => email.toLowerCase()));
      const open = requests.filter(({ email }) => !answered.has(email?.toLowerCase()));
      await ItemDao.updateRequestedShares(target, id, open);
    }
  }

  /** `remaining` is the cloud's list of the requests that are still open. */
  static async denyRequestedShares(
    target: ItemTarget,
    denied: readonly RequestedShareDto[],
    remaining: readonly RequestedShareDto[],
  ): Promise<void> {
    // The set handles each device once: denials for devices 5, 5 and 7 lead to two writes. A
    // device without remaining requests gets an empty list.
    for (const id of new Set(denied.map(({ deviceId }) => deviceId))) {
      const open = remaining.filter(({ deviceId }) => deviceId === id);
      await ItemDao.updateRequestedShares(target, id, open);
    }
  }
}

async function stored(target: ItemTarget, id: number): Promise<AnyItemDto | undefined> {
  return SelectQuery.dto.oneById(ItemHelp.fromString(target), id);
}

async function change(
  target: ItemTarget,
  dto: AnyItemDto,
  removeAccess: boolean,
  mayChangeItem: () => Promise<boolean>,
): Promise<AnyItemDto> {
  // Attaching or detaching a drop-off is a change by itself: when it has happened, the rest of the
  // record is not applied.
  const hasMoved = target === 'dropOff' && (await Check.item.doAttachDetachDropOff(dto));
  if (!hasMoved) {
    // Comes before the question of rights, because the label and colour lie in the user's own
    // share and need no right to manage the item.
    await UpdateQuery.shareFromItemDto(target, dto);
    if (await mayChangeItem()) {
      await LibService.transaction(() => updateItem(target, dto, removeAccess));
    }
  }
  // A group that was emptied is gone.
  return (await stored(target, dto.id)) ?? dto;
}

async function updateItem(target: ItemTarget, dto: AnyItemDto, removeAccess: boolean): Promise<void> {
  if (target === 'animal') {
    await UpdateQuery.fromDto(AnimalEntity, dto);
  }
  await UpdateQuery.itemFromDto(target, dto);
  // The members come last, since an emptied list deletes the group together with the rows written
  // just before.
  if (ItemHelp.isGroup(target)) {
    await ItemDao.updateMembers(target, dto, removeAccess);
  }
}

/** An animal has no role above data manager. */
async function shareWithCollarUsers(animalId: number, collarId: number): Promise<void> {
  // A device manager of the collar becomes data manager of the animal, while a reader stays a
  // reader.
  const shares = (await SelectQuery.share.otherById('collar', collarId)).map((share) => {
    const { email, role } = share.toDto();
    return { email, role: RoleHelp.isAtLeast(role, 'DATA_MANAGER') ? ('DATA_MANAGER' as const) : role };
  });
  await InsertQuery.do(ShareEntity.fromDtos('animal', shares, animalId));
}

/** Iridium switches at once; on the other networks the change is only requested. Only collars and traps have airtime. */
async function changeAirtime(
  target: ItemTarget,
  ids: readonly number[],
  status: NetworkStatus,
  requestedOn: ComType[],
): Promise<void> {
  Check.ids(ids);
  // For kinds without airtime the call does nothing and raises no error.
  if (ItemHelpGeneric.isRegister(target)) {
    const deviceClass = ItemHelp.fromString(target);
    // The two updates never meet on one device, because `requestedOn` does not contain Iridium.
    // Deactivating an Iridium and a GSM collar together sets the status of the first and a request
    // on the second.
    await UpdateQuery.byKey(deviceClass, { networkStatus: status }, ['id', ids], ['comType', 'IRIDIUM']);
    await UpdateQuery.byKey(
      deviceClass,
      { airtimeNetworkStatusChangeRequested: status },
      ['id', ids],
      ['comType', requestedOn],
    );
  }
}

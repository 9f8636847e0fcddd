import { ItemHelpGeneric, type MemberTarget } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import type { RoleEnum } from '#common/records/role';
import { Check } from '../checks/check';
import { UserEntity } from '../entities/account/user.entity';
import { ShareEntity } from '../entities/items/share.entity';
import { ItemHelp } from '../help/item.help';
import { RoleHelp } from '../help/role.help';
import { ShareHelp } from '../help/share.help';
import { LibService } from '../lib.service';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { RelationQuery } from '../queries/relation.query';
import { SelectQuery } from '../queries/select.query';
import { emailPair } from '../queries/select/select-share.query';
import { UpdateQuery } from '../queries/update.query';
import { groupsHolding, memberIdsOf, memberTargetOf } from './groups';

/** Who may see an item. It keeps the shares of members in step with those of their groups. */
export class ShareDao {
  static async get(target: ItemTarget, id: number): Promise<ShareDto[]> {
    return SelectQuery.share.dtos(target, id, await Check.share.get(target, id));
  }

  /** A user who holds a share of the item already keeps their role. */
  static async add(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<ShareDto[]> {
    const role = await Check.share.add(target, id, shares);
    await writeEach(shares, async (share) => {
      await InsertQuery.do(UserEntity.fromEmail(share.email));
      await InsertQuery.do(ShareEntity.fromDto(target, share, id));
      if (ItemHelp.isGroup(target)) {
        await ShareDao.handleAddGroup(target, id, share);
      }
    });
    return SelectQuery.share.dtos(target, id, role);
  }

  static async update(target: ItemTarget, id: number, shares: readonly ShareDto[]): Promise<ShareDto[]> {
    const { role, downgraded, upgraded } = await Check.share.update(target, id, shares);
    await writeEach(shares, async (share) => {
      await UpdateQuery.shareFromDto(target, share, id);
      if (downgraded.includes(share) && ItemHelpGeneric.isMember(target)) {
        await ShareDao.handleDowngradeMember(target, id, share);
      }
      if (upgraded.includes(share) && ItemHelp.isGroup(target)) {
        await ShareDao.handleAddGroup(target, id, share);
      }
    });
    return SelectQuery.share.dtos(target, id, role);
  }

  /** Losing a group means losing its members too, unless `keepAccess` is set. */
  static async delete(
    target: ItemTarget,
    id: number,
    shares: readonly ShareDto[],
    keepAccess?: boolean,
  ): Promise<ShareDto[]> {
    const role = await Check.share.delete(target, id, shares);
    await writeEach(shares, async (share) => {
      if (ItemHelpGeneric.isMember(target)) {
        await ShareDao.handleDeleteMembers(target, [id], share);
      }
      if (ItemHelp.isGroup(target) && !keepAccess) {
        await ShareDao.handleDeleteGroup(target, id, share);
      }
      await DeleteQuery.userShare(target, id, share.email);
    });
    return SelectQuery.share.dtos(target, id, role);
  }

  static async handleAddGroup(groupTarget: ItemTarget, id: number, share: ShareDto): Promise<void> {
    await ShareDao.addMemberShares(memberTargetOf(groupTarget), await memberIdsOf(groupTarget, id), share);
  }

  /**
   * Gives the holder of a group share the members, as far as the signed-in user holds them: a group may have members
   * that its manager only reads. It raises readers to data managers and lowers nobody.
   */
  static async addMemberShares(target: MemberTarget, ids: readonly number[], { email, role }: ShareDto): Promise<void> {
    const own = await SelectQuery.share.owns(target, ids);
    const heldAs = (least: RoleEnum) => ShareHelp.toIds(own.filter((share) => RoleHelp.isAtLeast(share, least)));
    await InsertQuery.do(heldAs('READER').map((id) => ShareEntity.fromDto(target, { email, role: 'READER' }, id)));
    if (RoleHelp.isAtLeast(role, 'DATA_MANAGER')) {
      const managed = ['id', ItemHelp.toItemIds(target, heldAs('DATA_MANAGER'))] as const;
      await UpdateQuery.byKey(ShareEntity, { role: 'DATA_MANAGER' }, managed, emailPair(email), ['role', 'READER']);
    }
  }

  /** A user who may only read a member can no longer pass it on through a shared group. */
  static async handleDowngradeMember(target: MemberTarget, memberId: number, { email }: ShareDto): Promise<void> {
    for (const { groupClass, id } of await groupsHolding(target, [memberId])) {
      if (await ItemHelp.isSoloGroup(groupClass, id)) {
        continue;
      }
      const role = await SelectQuery.share.role(groupClass, email, id);
      if (role === 'OWNER') {
        await RelationQuery.remove(groupClass, id, memberId);
      } else if (role === 'DATA_MANAGER') {
        await DeleteQuery.userShare(groupClass, id, email);
      }
    }
  }

  /** The members leave the user's own groups, and the user leaves the other groups that hold them. */
  static async handleDeleteMembers(
    target: MemberTarget,
    memberIds: readonly number[],
    { email }: ShareDto,
  ): Promise<void> {
    for (const { groupClass, id } of await groupsHolding(target, memberIds)) {
      const role = await SelectQuery.share.role(groupClass, email, id);
      if (role === 'OWNER') {
        await RelationQuery.remove(groupClass, id, memberIds);
      } else if (role === 'READER' || role === 'DATA_MANAGER') {
        await DeleteQuery.userShare(groupClass, id, email);
      }
    }
  }

  static async handleDeleteGroup(groupTarget: ItemTarget, id: number, share: ShareDto): Promise<void> {
    await ShareDao.deleteMemberShares(memberTargetOf(groupTarget), await memberIdsOf(groupTarget, id), share);
  }

  /** Takes a group's members away from one of its users. Those that the user owns stay: no group gave them. */
  static async deleteMemberShares(target: MemberTarget, ids: readonly number[], share: ShareDto): Promise<void> {
    const owned = new Set(ShareHelp.toIds(await SelectQuery.share.many(target, share.email, ids, 'OWNER')));
    const lost = ids.filter((id) => !owned.has(id));
    await DeleteQuery.userShare(target, lost, share.email);
    await ShareDao.handleDeleteMembers(target, lost, share);
  }
}

function writeEach(shares: readonly ShareDto[], write: (share: ShareDto) => Promise<void>): Promise<void> {
  return LibService.transaction(async () => {
    for (const share of shares) {
      await write(share);
    }
  });
}

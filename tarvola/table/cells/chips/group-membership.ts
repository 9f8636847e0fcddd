import type { GroupDto, ItemDto } from '#common/records/items/item';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';

export type GroupMember = Pick<ItemDto, 'id' | 'name' | 'role'>;

export interface GroupUpdate extends GroupDto {
  /** Also withdraws the shares that other users hold on the removed member through this group. */
  removeAccess?: boolean;
}

export function withMember(group: GroupDto, memberId: number): GroupDto {
  return { ...group, membersIds: [...new Set([...(group.membersIds ?? []), memberId])] };
}

/** Belongs to the question before a member leaves its group. */
export const endOfGroup = ({ membersIds }: GroupDto): string =>
  membersIds?.length === 1 ? ' It is the last member, and the group is deleted with it.' : '';

/** Belongs to the question before a group is deleted. */
export const lossWithGroup = ({ shares = [] }: GroupDto): string =>
  shares.length > 1 ? ' Its other users lose their access to its members, too.' : '';

/** Asks before a member leaves a group, and gives the group without it, as the group is by then. */
export function confirmMemberRemoval(
  dialogService: DialogService,
  currentGroup: () => GroupDto,
  { id, name = '' }: GroupMember,
  confirmed: (update: GroupUpdate) => void,
): void {
  dialogService.open(ConfirmationDialogComponent, {
    data: {
      title: 'Delete member from group',
      message: `Are you sure you want to remove ${name} from the group?${endOfGroup(currentGroup())}`,
      toggleText: `Remove permission to ${name} for any user with a share to this group`,
    },
    afterConfirm: ({ toggle }) => {
      const group = currentGroup();
      const membersIds = (group.membersIds ?? []).filter((other) => other !== id);
      confirmed({ ...group, membersIds, removeAccess: toggle });
    },
  });
}

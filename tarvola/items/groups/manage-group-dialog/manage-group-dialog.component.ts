/*
 * Shows the groups that share items with the current selection in a table, from which the user can
 * put the whole selection into a group or take it out. The rows are derived from the cached groups
 * of the kind that the dialog data names. The row actions, and the picking of an existing group in
 * the nested dialog, end in one save helper that sends an edit of added or removed members to the
 * group service. A brand-new group goes straight to the cached collection instead.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { Edit } from '#common/records/edits';
import type { GroupDto } from '#common/records/items/item';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { lossWithGroup } from '#web/table/cells/chips/group-membership';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { ItemEntityServices } from '../../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { intersectIds } from '../../selection/item-id-set-helpers';
import {
  memberCountColumn,
  type SelectionRow,
  selectionActions,
  selectionRow,
  selectionTable,
} from '../../selection/selection-table';
import { AddGroupDialogComponent } from '../add-group-dialog/add-group-dialog.component';
import { GroupService } from '../group.service';

interface GroupRow extends SelectionRow {
  groupName: string;
  group: GroupDto;
}

/**
 * Hides both row actions, so a group in which the user is a mere reader stays visible but cannot
 * be changed from here.
 */
const isReader = ({ group }: GroupRow) => group.role === 'READER';

/** The groups that hold some of the selected items. */
@Component({
  selector: 'quillmark-manage-group',
  imports: [DatatableComponent],
  templateUrl: './manage-group-dialog.component.html',
  styleUrl: './manage-group-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ManageGroupDialogComponent extends DialogContent<{ memberIds: readonly number[]; type: GroupTarget }> {
  /**
   * The kind in the dialog data picks the collection, so the base class must have set the data
   * before this initialiser runs.
   */
  private readonly groups = inject(ItemEntityServices)[this.data.type];
  private readonly groupService = inject(GroupService);
  private readonly dialogService = inject(DialogService);

  /**
   * With items 1, 2 and 3 selected, a group holding 2 and 9 gets a row for the shared 2, while a
   * group holding 9 alone is filtered out. Sorting in place does no harm to the cache, as map and
   * filter have made new arrays by then.
   */
  protected readonly rows = computed<GroupRow[]>(() =>
    this.groups
      .entities()
      .map((group) => ({
        ...selectionRow(intersectIds(this.data.memberIds, group.membersIds ?? []), this.data.memberIds),
        groupName: group.name ?? '',
        group,
      }))
      .filter(({ memberIds }) => memberIds.length > 0)
      .sort((first, second) => first.groupName.localeCompare(second.groupName)),
  );

  protected readonly config: DatatableConfig<GroupRow> = {
    ...selectionTable,
    uniqueId: 'manage_group_tarvola',
    title: 'Manage Group',
    trackBy: (_index, { group }) => group.id,
    columns: [{ fieldName: 'groupName', headerName: 'Group Name', trim: 18 }, memberCountColumn('Members')],
    headerIconButtons: [
      { icon: 'add', hoverText: 'Add a new group', onClick: () => this.addGroup() },
      { icon: 'close', hoverText: 'Close', onClick: () => this.close() },
    ],
    rowActions: selectionActions(
      { doHide: isReader, onClick: ({ group }) => this.save(group, { addedMembers: [...this.data.memberIds] }) },
      { doHide: isReader, onClick: ({ group }) => this.removeFromAll(group) },
    ),
  };

  private addGroup(): void {
    // Groups that hold just a part of the selection are in this list too, since one shared item is
    // enough for a row.
    const filteredGroupIds = this.rows().map(({ group }) => group.id);
    this.dialogService.openWide(AddGroupDialogComponent, {
      data: { ...this.data, filteredGroupIds },
      // A null id marks a group that has yet to be created; any other group receives the selection
      // as added members.
      save: (group) =>
        group.id === null ? this.groups.add(group) : this.save(group, { addedMembers: [...this.data.memberIds] }),
    });
  }

  private removeFromAll(group: GroupDto): void {
    // The whole selection is sent, including ids that this group does not hold. For the check
    // below, members 2 and 3 are emptied by a selection of 1, 2 and 3, but members 2, 3 and 9 are
    // not. A group without a member list gives undefined, which counts as not emptied.
    const removedMembers = [...this.data.memberIds];
    // A group that is deleted takes its members from its other users.
    const isEmptied = group.membersIds?.every((id) => removedMembers.includes(id));
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [group.id], type: 'group', consequence: isEmptied ? lossWithGroup(group) : '' },
      // The flag travels with the edit as removeAccess, so the loss announced in the dialog and
      // the request rest on the same check.
      afterConfirm: () => this.save(group, { removedMembers }, isEmptied),
    });
  }

  private save(group: GroupDto, edit: Edit, removeAccess?: boolean) {
    return this.groupService.save(this.data.type, group, edit, removeAccess);
  }
}

/*
 * Connects the dialogs and table cells of the groups pages with the group cache and the shares.
 * Changes to a group end in save or delete, which send the request and then report the affected
 * members. Both start their request through runNow, so callers may ignore the observable. Shares
 * are passed on to ShareService.
 */
import { inject, Injectable } from '@angular/core';
import { EMPTY, type Observable, tap } from 'rxjs';
import type { GroupTarget } from '#common/channel/item-help-generic';
import { type Edit, editOf } from '#common/records/edits';
import type { NewItemDto } from '#common/records/items/any-item';
import type { GroupDto } from '#common/records/items/item';
import type { ShareDto } from '#common/records/items/share';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { CreateGroupComponent } from '#web/shared/dialogs/create-group/create-group.component';
import { endOfGroup, type GroupUpdate, lossWithGroup } from '#web/table/cells/chips/group-membership';
import { GroupSelectionService } from '#web/table/selection/group-selection.service';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { memberKinds } from '../item/group-client';
import { ShareService } from '../shares/share.service';
import { ConfirmRemoveGroupPermissionDialogComponent } from './confirm-remove-group-permission-dialog/confirm-remove-group-permission-dialog.component';
import { CreateMemberGroupDialogComponent } from './create-member-group-dialog/create-member-group-dialog.component';
import { EditGroupDialogComponent } from './edit-group-dialog/edit-group-dialog.component';

/** The actions of the groups pages, which always show the selected group as the cache has it. */
@Injectable({ providedIn: 'root' })
export class GroupService {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly shareService = inject(ShareService);
  private readonly dialogService = inject(DialogService);
  private readonly groupSelection = inject(GroupSelectionService);
  private readonly tableSelection = inject(TableSelectionService);

  save(type: GroupTarget, group: GroupDto, edit: Edit, removeAccess?: boolean): Observable<GroupDto> {
    // Has to be read before the request, since the cache may hold the new members by the time the
    // answer arrives. The report needs the old and the new members, and a failed request sends
    // none.
    const before = this.itemEntityServices[type].byId().get(group.id);
    const reload = ({ membersIds }: GroupDto) => this.changes.membersChanged(type, before, membersIds);
    return runNow(this.itemEntityServices[type].update(group, edit, removeAccess).pipe(tap(reload)));
  }

  delete(type: GroupTarget, id: number): Observable<unknown> {
    // Taken in advance for the same reason: afterwards the group may be gone from the cache and
    // its former members unknown.
    const before = this.itemEntityServices[type].byId().get(id);
    const reload = () => this.changes.membersChanged(type, before);
    return runNow(this.itemEntityServices[type].delete(id).pipe(tap(reload)));
  }

  createModal(type: GroupTarget): void {
    this.dialogService.open(CreateGroupComponent, {
      data: { items: this.possibleMembers(type) },
      // A result without a group holds only a selection, so nothing is sent and EMPTY just
      // completes.
      save: (result) => ('group' in result ? this.addAndSelect(type, result.group) : EMPTY),
    });
  }

  /** Starts from the table's ticked rows; cancelling hands the dialog's selection back to the table. */
  createFromSelected(type: GroupTarget): void {
    // The table's row ids are turned into numbers, as the items have them. Unlike createModal,
    // this leaves the group selection alone.
    this.dialogService.open(CreateGroupComponent, {
      data: { items: this.possibleMembers(type), selectedItemsIds: this.tableSelection.selectionSignal().map(Number) },
      save: (result) => ('group' in result ? this.itemEntityServices[type].add(result.group) : EMPTY),
      afterConfirm: (result) => {
        // Clearing comes first, so that rows unticked in the dialog don't stay ticked: with 1 and
        // 2 ticked before and 2 and 3 handed back, 2 and 3 remain. After a group has been created,
        // no row stays ticked.
        this.tableSelection.deselectAll();
        if (!('group' in result)) this.tableSelection.selectMultiple(result.selectedItemsIds);
      },
    });
  }

  editModal(type: GroupTarget, group: GroupDto): void {
    this.dialogService.open(EditGroupDialogComponent, {
      data: group,
      // The edit is worked out against the group that the dialog was opened with, not against the
      // cache at the time of saving.
      save: (edited) => this.save(type, group, editOf(group, edited)),
    });
  }

  /** Takes what a table's cell has made of the group that it showed. */
  update(type: GroupTarget, edited: GroupUpdate, shown: GroupDto): void {
    // Not with the answer: by then, the user may have gone on to another group.
    this.groupSelection.selectGroup(shown);
    // The observable is dropped here, which works because save has already started the request.
    this.save(type, shown, editOf(shown, edited), edited.removeAccess);
  }

  deleteModal(type: GroupTarget, group: GroupDto): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [group.id], type: 'group', consequence: lossWithGroup(group) },
      afterConfirm: () => this.delete(type, group.id),
    });
  }

  addMemberModal(type: GroupTarget, group: GroupDto): void {
    this.dialogService.open(CreateMemberGroupDialogComponent, {
      data: { group, type },
      // The dialog returns the whole group with its longer member list, and the edit is derived
      // from it as in editModal.
      save: (edited) => this.save(type, group, editOf(group, edited)),
    });
  }

  /**
   * The edit names just the member to remove instead of a whole new member list. The dialog's
   * answer also says whether access is to be removed, which save passes on with the update.
   */
  removeMember(type: GroupTarget, group: GroupDto, memberId: number): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [memberId], type: `${memberKinds[type]} from group`, consequence: endOfGroup(group) },
      // Only then can be told whether the next one is the last.
      save: ({ removeAccess }) => this.save(type, group, { removedMembers: [memberId] }, removeAccess),
    });
  }

  addShare(type: GroupTarget, group: GroupDto): void {
    this.shareService.createModal(type, group.id, group.role);
  }

  updateShareModal(type: GroupTarget, group: GroupDto, share: ShareDto): void {
    this.shareService.confirmUpdate(type, group.id, share);
  }

  deleteShareModal(type: GroupTarget, group: GroupDto, share: ShareDto): void {
    this.dialogService.open(ConfirmRemoveGroupPermissionDialogComponent, {
      data: type,
      // The two answers become a flag: true for remove-single, false for remove-all.
      afterConfirm: (choice) => this.shareService.delete(type, group.id, share, choice === 'remove-single'),
    });
  }

  unsubscribe(type: GroupTarget, group: GroupDto): void {
    // The user's own share is derived from the role that the group carries.
    this.shareService.revokeOwnAccess(type, group.id, this.shareService.getOwn(group.role));
  }

  /**
   * A group's members are of another kind than the group, hence the lookup. The list is read when
   * the dialog opens and doesn't follow the cache afterwards.
   */
  private possibleMembers(type: GroupTarget) {
    return this.itemEntityServices.of(memberKinds[type]).entities();
  }

  private addAndSelect(type: GroupTarget, group: NewItemDto): Observable<GroupDto> {
    const addition = this.itemEntityServices[type].add(group);
    // The selection waits for the answer, as the new group has no id before that. If adding fails,
    // the previous selection stays.
    return runNow(addition.pipe(tap((added) => this.groupSelection.selectGroup(added))));
  }
}

/*
 * Carries out the actions offered for ticked rows. The dialogs get their ids from the caller,
 * whereas navigating and copying read the ticked rows of the table through selectedIds. Before
 * either navigation the ids are handed to the tree selection. Unsubscribing and creating a group
 * are left to the services for shares and groups, and the class keeps no state of its own.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { MemberTarget } from '#common/channel/item-help-generic';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { GroupService } from '../groups/group.service';
import { ManageGroupDialogComponent } from '../groups/manage-group-dialog/manage-group-dialog.component';
import { EditNotificationDialogComponent } from '../notifications/edit-notification-dialog/edit-notification-dialog.component';
import { ManagePermissionDialogComponent } from '../permissions/manage-permission-dialog/manage-permission-dialog.component';
import type { PermissionSelection } from '../permissions/selection-permissions';
import { ShareService } from '../shares/share.service';
import { TreeSelectionService } from '../tree/tree-selection.service';

/** What the list pages and dashboards do with their ticked rows. */
@Injectable({ providedIn: 'root' })
export class MultiItemActionService {
  private readonly dialogService = inject(DialogService);
  private readonly tableSelection = inject(TableSelectionService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly shareService = inject(ShareService);
  private readonly groupService = inject(GroupService);
  private readonly snackbar = inject(SnackbarService);
  private readonly router = inject(Router);

  openNotificationModal(type: 'collar' | 'trap', deviceIds: readonly number[]): void {
    this.dialogService.openWide(EditNotificationDialogComponent, { data: { deviceIds, type } });
  }

  openManageGroupModal(type: MemberTarget, memberIds: readonly number[]): void {
    // The dialog is told the type of the group, not that of the members: 'collar' becomes
    // 'collarGroup'.
    this.dialogService.openWide(ManageGroupDialogComponent, { data: { memberIds, type: `${type}Group` } });
  }

  openManagePermissionModal(type: PermissionSelection['type'], memberIds: readonly number[], role: ShareRole): void {
    this.dialogService.openWide(ManagePermissionDialogComponent, { data: { memberIds, type, role } });
  }

  navigateToDetails(type: ItemTarget): void {
    // Read once, so that the tree and the router state get the same ids.
    const initialSelection = this.selectedIds();
    this.treeSelection.setSelection(initialSelection);
    void this.router.navigateByUrl(ItemTypeHelper.toRoute(type), { state: { initialSelection } });
  }

  /** Only collars and animals have positions and a map. */
  navigateTo(type: ItemTarget, path: string): void {
    if (type !== 'collar' && type !== 'animal') return;
    this.treeSelection.setSelection(this.selectedIds());
    this.treeSelection.selectTab(type);
    // No router state goes along here, unlike in navigateToDetails; the ids travel through the
    // tree selection alone.
    void this.router.navigateByUrl(`/${path}`);
  }

  /**
   * Copies the ticked ids as one line, such as "3,7". The write is refused when the browser denies
   * access, and navigator.clipboard does not exist on a page without a secure context. Both end in
   * the catch, so the user gets a notice and the caller never sees a rejected promise.
   */
  async copyIds(label: string): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.selectedIds().join(','));
      this.snackbar.success(`${label} IDs copied to clipboard`);
    } catch {
      this.snackbar.error(`Failed to copy ${label} IDs`);
    }
  }

  unsubscribe(type: ActiveItem, items: readonly ItemDto[]): void {
    this.shareService.unsubscribeMultiple(type, items);
  }

  createGroup(type: MemberTarget): void {
    // Only the type of the group is handed over; no ids are passed from here.
    this.groupService.createFromSelected(`${type}Group`);
  }

  private selectedIds(): number[] {
    // The ids are turned into numbers for the tree and the router state. map also passes an index,
    // which Number ignores.
    return this.tableSelection.selectionSignal().map(Number);
  }
}

/*
 * Shows a table with one row per user who shares the selected items, and lets the signed-in user
 * add, remove or change roles across them. `SelectionPermissions` supplies the rows and carries
 * out the changes, while this class decides which actions and inputs a row gets. The role cell
 * sends its events back here, where they are passed on either to that object or to
 * `PermissionRequestService`.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { RequestedShareDto } from '#common/records/items/share';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { isHigherRole } from '#web/shared/roles/share-roles';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { PendingRequests } from '../../permission-requests/pending-requests';
import { PermissionRequestService } from '../../permission-requests/permission-request.service';
import { memberCountColumn, selectionActions, selectionTable } from '../../selection/selection-table';
import { UserService } from '../../user/user.service';
import { PermissionLegendComponent } from '../permission-legend/permission-legend.component';
import type { PermissionRow } from '../permission-rows';
import { type PermissionSelection, SelectionPermissions } from '../selection-permissions';

export interface ManagePermissionData extends PermissionSelection {
  /** Leaves out the role column. */
  isMemberCountColumnHidden?: boolean;
}

/** Who holds which role on how many of the selected items. */
@Component({
  selector: 'quillmark-manage-permission',
  imports: [
    DatatableComponent,
    MatButtonModule,
    MatIconModule,
    MatProgressSpinnerModule,
    MatTooltipModule,
    PermissionLegendComponent,
  ],
  templateUrl: './manage-permission-dialog.component.html',
  styleUrl: './manage-permission-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ManagePermissionDialogComponent extends DialogContent<ManagePermissionData> {
  private readonly userService = inject(UserService);
  private readonly permissionRequests = inject(PermissionRequestService);
  /**
   * Covers the whole selection with one list; the role column later narrows it for each row.
   */
  private readonly requests = new PendingRequests(
    () => this.data.type,
    () => this.data.memberIds,
  );

  protected readonly permissions = new SelectionPermissions(this.data);
  /**
   * A reader over the selection sees the table but may neither add, remove nor edit.
   */
  protected readonly canManage = this.data.role !== 'READER';

  /**
   * The shared table settings are spread first, so the keys after them win. The add action is
   * hidden when the row has nothing to add, the remove action when `mayRemove` says no.
   */
  protected readonly config: DatatableConfig<PermissionRow> = {
    ...selectionTable,
    uniqueId: 'manage_permission_tarvola',
    title: 'Manage Permission',
    // Each user has exactly one row, so the name identifies it. The row objects are rebuilt on
    // every change and could not serve as a key.
    trackBy: (_index, { userName }) => userName,
    columns: [
      { fieldName: 'userName', headerName: 'User' },
      memberCountColumn(this.data.type === 'dropOff' ? 'Drop Off' : this.data.type),
      ...(this.data.isMemberCountColumnHidden ? [] : [this.roleColumn()]),
    ],
    rowActions: selectionActions(
      { doHide: (row) => !this.canManage || !row.hasAdd, onClick: (row) => this.permissions.addToAll(row) },
      { doHide: (row) => !this.mayRemove(row), onClick: (row) => this.permissions.removeFromAll(row) },
    ),
  };

  /**
   * Three conditions must hold: the signed-in user can manage, no item would lose its last owner,
   * and the row's highest role is not above the role the signed-in user holds on all the items. If
   * that user owns one item and is a reader on another, the common role is READER, so someone with
   * DATA_MANAGER cannot be removed.
   */
  private mayRemove({ canModifyOwner, highestRole }: PermissionRow): boolean {
    return this.canManage && canModifyOwner && !isHigherRole(highestRole, this.permissions.highestCommonRole());
  }

  private roleColumn(): DatatableColumn<PermissionRow> {
    const { type, role: ownRole } = this.data;
    // The inputs are functions, some of which take the row, so values such as the email and the
    // pending requests are read when called, not frozen when the table is configured.
    return {
      fieldName: 'role',
      component: {
        name: 'MultiRoleSelectorComponent',
        input: {
          row: (row) => row,
          item: () => type,
          // Ownership is not on offer in this column.
          allowOwner: () => false,
          // The same device test that decides whether the request dialog offers this role.
          hideDeviceManager: () => !ItemTypeHelper.isDevice(type),
          currentUserEmail: this.userService.email,
          // This is the role over the whole selection, not the role in the row.
          ownRole: () => ownRole,
          canEditPermissions: () => this.canManage,
          canModifyOwner: (row) => row.canModifyOwner,
          // The list spans the selection, so it is cut down to the items this row's user has a
          // share on.
          pendingRequestedShares: (row) =>
            this.requests.pending().filter(({ deviceId }) => row.memberIds.includes(deviceId)),
        },
        output: {
          // Covers changes that can be stored directly; a role the user has to ask for arrives
          // through the next output instead.
          updateShares: ({ share }, row) => this.permissions.changeRole(row, share.role),
          requestHigherRole: ({ role }, row) => this.permissions.requestHigherRole(row, role),
          // Goes past `SelectionPermissions`, because withdrawing a request changes no share. The
          // kind comes from the dialog data, not from the event.
          withdrawRequestedShares: ({ requests }: { item: ItemTarget; requests: RequestedShareDto[] }) =>
            this.permissionRequests.confirmAndWithdraw(type, requests),
        },
      },
    };
  }
}

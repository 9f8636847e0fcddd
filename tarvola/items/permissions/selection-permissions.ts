/*
 * Derives permission rows from the cached items and carries out role changes on several of them at
 * once. A change goes to the REST service, `isBusy` is handed along to cover the wait, and
 * afterwards `DataChangesService` is told what to refresh. Lowering one's own role first asks for
 * confirmation. Instances must be created in an injection context.
 */
import { computed, inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { GroupTarget } from '#common/channel/item-help-generic';
import type { ShareRole } from '#common/records/enumerations/item';
import { allSettled } from '#web/core/requests/all-settled';
import { loadInto } from '#web/core/requests/load-into';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDowngradePermissionComponent } from '#web/shared/dialogs/confirm-downgrade-permission/confirm-downgrade-permission.component';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { compareRoles, splitByRoleChange, splitUpdatableIds } from '#web/shared/roles/share-roles';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { DataChangesService } from '../cache/data-changes.service';
import { ItemEntityServices } from '../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import { PermissionRequestService } from '../permission-requests/permission-request.service';
import { getPermissionRoleLabel } from '../permission-requests/requestable-roles';
import {
  CreateShareDialogComponent,
  createShareRights,
} from '../shares/create-share-dialog/create-share-dialog.component';
import { ShareRestService } from '../shares/share-rest.service';
import { UserService } from '../user/user.service';
import { type PermissionRow, permissionRows } from './permission-rows';

export interface PermissionSelection {
  memberIds: readonly number[];
  type: Exclude<ActiveItem, GroupTarget>;
  /** The signed-in user's role over the whole selection. */
  role: ShareRole;
}

/** Reads and changes the shares of several items at once. The items are reloaded also when a change fails halfway. */
export class SelectionPermissions {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly changes = inject(DataChangesService);
  private readonly transport = inject(ShareRestService);
  private readonly permissionRequests = inject(PermissionRequestService);
  private readonly userService = inject(UserService);
  private readonly dialogService = inject(DialogService);
  private readonly snackbar = inject(SnackbarService);

  /**
   * Evaluated lazily, so `selection` is read only once the constructor has set it.
   */
  private readonly members = computed(() =>
    this.itemEntityServices.withIds(this.selection.type, this.selection.memberIds),
  );

  /** A role selector shows the role that was picked until it gets a new row, so each change not made renews the rows. */
  private readonly refusals = signal(0);

  readonly isBusy = signal(false);
  readonly rows = computed(() => {
    // The value is not used; reading it makes this signal run again when a change was refused,
    // which yields new row objects.
    this.refusals();
    return permissionRows(this.members(), this.selection.role);
  });
  /**
   * Despite the name this is the lowest of the user's roles, the highest one they hold on all the
   * items. The sort puts high roles first, so OWNER and READER give READER. It is undefined for an
   * empty selection.
   */
  readonly highestCommonRole = computed(() =>
    this.members()
      .map(({ role }) => role ?? 'READER')
      .sort(compareRoles)
      .at(-1),
  );

  constructor(private readonly selection: PermissionSelection) {}

  addUser(): void {
    const { type, role } = this.selection;
    this.dialogService.open(CreateShareDialogComponent, {
      data: createShareRights(type, role),
      afterConfirm: ({ share }) => {
        // Whoever has a role on some of the items keeps it there.
        const lacking = this.members().filter(({ shares }) => !shares?.some(({ email }) => email === share.email));
        // Stops before sending a request without any ids.
        if (lacking.length === 0) return this.snackbar.info(`${share.email} has a role on all of them already.`);
        const ids = lacking.map(({ id }) => id);
        this.changeAll(this.transport.addMultiple(type, ids, [share]));
      },
    });
  }

  addToAll({ userName: email, highestRole: role, memberIds, collarIds }: PermissionRow): void {
    // With items 4, 5 and 6 selected and a share on 4, the user is added to 5 and 6. The table
    // offers this only for rows with a single role, so the highest role is also the only one.
    const missing = collarIds.filter((id) => !memberIds.includes(id));
    this.changeAll(this.transport.addMultiple(this.selection.type, missing, [{ email, role }]));
  }

  removeFromAll({ userName: email, memberIds }: PermissionRow): void {
    // Nothing is deleted until this dialog is confirmed, and then only on the items where the user
    // has a share.
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [0], type: 'permission' },
      afterConfirm: () => this.changeAll(this.transport.multiDelete(this.selection.type, memberIds, { email })),
    });
  }

  /**
   * Changes to other people's rows, and own changes without a downgrade, go out at once for all
   * the row's items. When an own role would drop, only the items with the drop are changed, after
   * confirmation, because the user may be unable to take that step back alone.
   */
  changeRole(row: PermissionRow, role: ShareRole): void {
    const { downgradeIds } = splitByRoleChange(row.collarRoles, role);
    if (!this.isOwn(row) || downgradeIds.length === 0) this.update(row, row.memberIds, role);
    else this.confirmOwnDowngrade(downgradeIds, role, () => this.update(row, downgradeIds, role));
  }

  /** Asks for the role where the user has a lower one, and steps down to it where they have a higher one. */
  requestHigherRole(row: PermissionRow, role: ShareRole): void {
    // With OWNER on item 4 and READER on item 5, picking DATA_MANAGER puts 4 among the downgrades
    // and 5 among the upgrades. The user confirms the step down for 4, then the request for 5;
    // after "Proceed" item 4 is updated and the request goes out.
    const { downgradeIds, upgradeIds } = splitByRoleChange(row.collarRoles, role);
    if (upgradeIds.length === 0) return;
    const request = () =>
      this.permissionRequests.confirmAndRequestPermissions([{ target: this.selection.type, ids: upgradeIds }], role, {
        // Without downgrades this passes an empty list, and `update` then sends nothing but renews
        // the rows, so the selector returns to the stored role while the request is pending.
        onConfirm: () => this.update(row, downgradeIds, role),
      });
    if (downgradeIds.length === 0) request();
    else this.confirmOwnDowngrade(downgradeIds, role, request);
  }

  /**
   * Sends one request per item, leaving out those the cap rules out, and reports the number
   * skipped.
   */
  private update(row: PermissionRow, ids: readonly number[], role: ShareRole): void {
    const { type } = this.selection;
    // On the own row the limit is the highest role held there, since the role over the selection
    // may be lower than the role on a single item.
    const cap = this.isOwn(row) ? row.highestRole : this.selection.role;
    const { updatableIds, skippedHigherRoleIds } = splitUpdatableIds(row.collarRoles, ids, cap);
    if (updatableIds.length === 0) {
      // Nothing will be stored, so the selector has to be set back by hand.
      this.showStoredRoles();
      return this.notifySkipped(skippedHigherRoleIds.length);
    }

    const finish = (allStored: boolean) => {
      // Announced after a partial failure too: some items may have been stored, and the cache
      // would otherwise keep their old roles.
      this.changes.sharesChanged(type, updatableIds);
      if (allStored) this.notifySkipped(skippedHigherRoleIds.length);
      else this.snackbar.error('Updating permissions failed. Please try again.');
    };
    const changes = updatableIds.map((id) => this.transport.update(type, id, [{ email: row.userName, role }]));
    loadInto(allSettled(changes), finish, this.isBusy);
  }

  private changeAll(change: Observable<unknown>): void {
    // Wrapping the single call in `allSettled` lets the callback run after a failure as well, so
    // the items are refreshed either way. The result itself is not looked at.
    loadInto(allSettled([change]), () => this.changes.accessChanged(this.selection.type), this.isBusy);
  }

  private confirmOwnDowngrade(ids: number[], role: ShareRole, agreed: () => void): void {
    this.dialogService.open(ConfirmDowngradePermissionComponent, {
      data: { name: getPermissionRoleLabel(role), ids, itemLabel: ItemTypeHelper.toDialogString(this.selection.type) },
      // The dialog can be confirmed with a negative answer, which counts as a refusal just like
      // cancelling. Both renew the rows, as the selector still shows the role that was picked.
      afterConfirm: ({ confirm }) => (confirm ? agreed() : this.showStoredRoles()),
      afterCancel: () => this.showStoredRoles(),
    });
  }

  private showStoredRoles(): void {
    // Only the fact that the number changes matters, not its value.
    this.refusals.update((count) => count + 1);
  }

  private notifySkipped(count: number): void {
    // Stays silent for zero, so callers can pass the count without checking it.
    if (count > 0)
      this.snackbar.info(`${count} device${count === 1 ? '' : 's'} skipped: user already has a higher role`);
  }

  /**
   * Rows carry the email as user name, which is why the two can be compared.
   */
  private isOwn(row: PermissionRow): boolean {
    return row.userName === this.userService.email();
  }
}

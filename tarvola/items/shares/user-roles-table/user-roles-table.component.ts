/*
 * Shows the shares of one item as a table and turns clicks into outputs, without sending anything
 * itself. The `config` signal describes the table: a role selector in each row, a "Stop sharing"
 * action where mayStopSharing allows it, and a button for adding users that readers do not get.
 * Whether a row is the user's own decides which rule and which output apply, so the host has to
 * supply currentUserEmail.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { RequestedShareDto, ShareDto } from '#common/records/items/share';
import { HelpService } from '#web/core/services/help.service';
import { MobileService } from '#web/core/services/mobile.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { mayStopSharing } from '../may-stop-sharing';

/** Who has access to an item. The host carries out what the user asks for. */
@Component({
  selector: 'table-user-roles-table',
  imports: [DatatableComponent],
  templateUrl: './user-roles-table.component.html',
  styleUrl: './user-roles-table.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserRolesTableComponent {
  private readonly mobileService = inject(MobileService);
  private readonly help = inject(HelpService);

  readonly item = input.required<ItemTarget>();
  /**
   * Must be bound, but may be undefined.
   */
  readonly ownRole = input.required<ShareRole | undefined>();
  readonly shares = input.required<ShareDto[]>();
  readonly allowOwner = input.required<boolean>();
  readonly currentUserEmail = input<string>();
  readonly pendingRequestedShares = input<RequestedShareDto[]>([]);
  readonly hideDeviceManagerRole = input(false);

  readonly addShare = output();
  readonly updateShare = output<ShareDto>();
  readonly stopSharing = output<ShareDto>();
  /**
   * Comes from "Stop sharing" on the user's own row, whereas `revokeAccess` comes from the role
   * selector. Neither carries a share, so the host has to know which one is the user's.
   */
  readonly unsubscribeFromItem = output();
  readonly requestHigherRole = output<ShareRole>();
  readonly withdrawRequestedShares = output<RequestedShareDto[]>();
  readonly revokeAccess = output();

  /**
   * Counted from the rows themselves, so `shares` must hold all owners. With a partial list, an
   * owner could be taken for the last one and be kept from leaving.
   */
  private readonly numberOfOwners = computed(() => this.shares().filter(({ role }) => role === 'OWNER').length);
  private readonly isReader = computed(() => this.ownRole() === 'READER');

  /**
   * Built anew when the mobile state or isReader changes. The callbacks read their signals when
   * they are called, not when the config is built.
   */
  protected readonly config = computed<DatatableConfig<ShareDto>>(() => ({
    uniqueId: 'user_roles_tarvola',
    title: this.mobileService.isOn() ? '' : this.isReader() ? 'Managers' : 'Users',
    disableEditColumns: true,
    disableSort: true,
    // Rows are told apart by email, so a row keeps its identity when its role changes, and no
    // email may occur twice.
    trackBy: (_index, { email }) => email,
    disablePagination: true,
    disableDragColumns: true,
    columns: [
      { fieldName: 'email', ellipsis: true },
      {
        fieldName: 'role',
        component: {
          name: 'RoleSelectorComponent',
          input: {
            // The inputs below are passed as signals, not as their values. The role selector can
            // thus follow a change, say in the number of owners, without a new config.
            row: (row) => row,
            ownRole: this.ownRole,
            allowOwner: this.allowOwner,
            currentUserEmail: this.currentUserEmail,
            hideDeviceManager: this.hideDeviceManagerRole,
            numberOfOwners: this.numberOfOwners,
            pendingRequestedShares: this.pendingRequestedShares,
          },
          output: {
            updateShare: (share) => this.updateShare.emit(share),
            requestHigherRole: (role) => this.requestHigherRole.emit(role),
            withdrawRequestedShares: (requests: RequestedShareDto[]) => this.withdrawRequestedShares.emit(requests),
            revokeAccess: () => this.revokeAccess.emit(),
          },
        },
      },
    ],
    headerIconButtons: [
      { icon: 'person_add', hoverText: 'Add a new user', doHide: this.isReader(), onClick: () => this.addShare.emit() },
      { icon: 'help_outline', hoverText: 'Show permissions of roles', onClick: () => this.help.openUserRoles() },
    ],
    rowActions: [
      {
        label: 'Stop sharing',
        matIcon: 'close',
        color: 'warn',
        // With a single OWNER row, that owner sees no action on it. With two, each owner can end
        // their own share but not the other's.
        doHide: (share) => !this.mayStop(share),
        // Somebody else's share goes out with the event, because the host must know whose access
        // to end.
        onClick: (share) => (this.isOwn(share) ? this.unsubscribeFromItem.emit() : this.stopSharing.emit(share)),
      },
    ],
  }));

  private isOwn(share: ShareDto): boolean {
    // An exact comparison, the same as in ShareService.isOwn.
    return share.email === this.currentUserEmail();
  }

  private mayStop(share: ShareDto): boolean {
    return mayStopSharing({
      item: this.item(),
      ownRole: this.ownRole(),
      role: share.role,
      isOwn: this.isOwn(share),
      numberOfOwners: this.numberOfOwners(),
    });
  }
}

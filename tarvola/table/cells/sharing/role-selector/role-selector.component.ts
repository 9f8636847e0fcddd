/*
 * Decides whether the viewer may change the role of a share and which roles the list offers. The
 * inputs feed computed signals: `role`, `isOwnRow` and `canGiveOwner` lead to `showsList` and
 * `entries`. A choice leaves through the outputs and does not alter `row`. In the viewer's own row
 * a higher role is something to request; in another user's row a role above `ownRole` is barred.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import type { ShareRole } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { isHigherRole } from '#web/shared/roles/share-roles';
import { lowerRoleEntries, type PendingRequest, requestsFor, type RoleEntry, roleLabels } from '../role-entries';
import { RoleListComponent } from '../role-list/role-list.component';

/** One user's role on one item. The page confirms and saves a change. */
@Component({
  selector: 'table-role-selector',
  imports: [RoleListComponent],
  templateUrl: './role-selector.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RoleSelectorComponent<Request extends PendingRequest = PendingRequest> {
  readonly row = input<ShareDto>();
  readonly ownRole = input<ShareRole>();
  readonly currentUserEmail = input<string>();
  readonly pendingRequestedShares = input<readonly Request[]>();
  readonly allowOwner = input<boolean>();
  readonly hideDeviceManager = input<boolean>();
  readonly numberOfOwners = input<number>();

  readonly updateShare = output<Required<ShareDto>>();
  readonly requestHigherRole = output<ShareRole>();
  readonly withdrawRequestedShares = output<Request[]>();
  /** For the page to wire; no entry of the list emits it. */
  readonly revokeAccess = output();

  protected readonly labels = roleLabels;
  private readonly role = computed(() => this.row()?.role);
  private readonly isOwnRow = computed(() => this.row()?.email === this.currentUserEmail());
  private readonly canGiveOwner = computed(() => this.ownRole() === 'OWNER' && !!this.allowOwner());

  private readonly canManageRow = computed(
    () => !!this.ownRole() && !!this.role() && (this.isOwnRow() || !isHigherRole(this.role(), this.ownRole())),
  );

  /**
   * A READER changes nobody else's row. An OWNER row stays fixed for a viewer who cannot give that
   * role, and also while `numberOfOwners` is 1, so that the last owner cannot step down.
   */
  protected readonly showsList = computed(() => {
    const isReader = this.ownRole() === 'READER';
    const isFixedOwner = !isReader && this.role() === 'OWNER' && (!this.canGiveOwner() || this.numberOfOwners() === 1);
    return !isFixedOwner && this.canManageRow() && (this.isOwnRow() || !isReader);
  });

  protected readonly entries = computed((): RoleEntry[] => {
    const isUpgrade = (role: ShareRole) => this.isOwnRow() && isHigherRole(role, this.role());
    // With `ownRole` DATA_MANAGER, another user's READER row can go up to DATA_MANAGER but not to
    // DEVICE_MANAGER.
    const isSelectable = (role: ShareRole) =>
      !isUpgrade(role) && (this.isOwnRow() || !isHigherRole(role, this.ownRole()));
    const lower = lowerRoleEntries(
      { isUpgrade, isSelectable },
      this.pendingRequestedShares(),
      this.hideDeviceManager(),
    );
    // The OWNER entry is listed even for a viewer who cannot give that role, but then it is
    // disabled.
    return this.allowOwner() ? [{ role: 'OWNER', isEnabled: this.canGiveOwner() }, ...lower] : lower;
  });

  protected withdraw(role: ShareRole): void {
    this.withdrawRequestedShares.emit(requestsFor(this.pendingRequestedShares(), role));
  }
}

/*
 * Connects the list of an item's shares with the services that can end a share or ask for a higher
 * role. The item comes in through two required inputs, and the rest is derived from them. Both
 * actions only pass the item's type and id on, and the outcome comes back as a new `itemDto`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ShareRole } from '#common/records/enumerations/item';
import type { ItemDto } from '#common/records/items/item';
import { type ActiveItem, ItemTypeHelper } from '#web/shared/kinds/item-type-helper';
import { ItemService } from '../../item/item.service';
import { PendingRequests } from '../../permission-requests/pending-requests';
import { ShareService } from '../../shares/share.service';
import { UserRolesTableComponent } from '../../shares/user-roles-table/user-roles-table.component';
import { UserService } from '../../user/user.service';

/** Who shares an item, and the signed-in user's means to change that. */
@Component({
  selector: 'quillmark-users-details',
  imports: [UserRolesTableComponent],
  templateUrl: './users-details.component.html',
  host: { style: 'display: grid; grid-template: 100% / 100%; height: 100%' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UsersDetailsComponent {
  readonly itemType = input.required<ActiveItem>();
  readonly itemDto = input.required<ItemDto>();

  protected readonly shareService = inject(ShareService);
  protected readonly itemService = inject(ItemService);
  protected readonly currentUserEmail = inject(UserService).email;
  /**
   * Required inputs cannot be read while the component is constructed, so this gets the signal
   * itself and a function that reads the id later.
   */
  protected readonly requests = new PendingRequests(this.itemType, () => [this.itemDto().id]);

  protected readonly shares = computed(() => this.itemDto().shares ?? []);
  protected readonly hideDeviceManagerRole = computed(() => !ItemTypeHelper.isDevice(this.itemType()));

  /**
   * Without an argument it ends the user's own share, looked up by the item's role at the time of
   * the call.
   */
  protected stopSharing(share = this.shareService.getOwn(this.itemDto().role)): void {
    this.shareService.deleteModal(this.itemType(), this.itemDto().id, share);
  }

  /**
   * A device manager exists only for devices, so for other items that role is dropped before
   * anything is asked.
   */
  protected requestHigherRole(role: ShareRole): void {
    if (role === 'DEVICE_MANAGER' && this.hideDeviceManagerRole()) return;
    this.itemService.confirmAndRequestPermission(this.itemType(), [this.itemDto().id], role);
  }
}

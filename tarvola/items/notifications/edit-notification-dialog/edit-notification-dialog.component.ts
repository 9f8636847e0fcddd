/*
 * Turns the notification rules of the selected devices round into a table with one row for each
 * address. The rows are computed from the cached devices, so they follow when NotificationService
 * reloads those after a change. Adding and removing both go through permittedIds, which keeps
 * devices with the READER role out of every change while their rules still count in the rows.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import type { NotificationRuleDto } from '#common/records/account/notification';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { DialogService } from '#web/shared/dialog/dialog.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { ItemEntityServices } from '../../cache/item-entity-services';
import { ConfirmDeletionDialogComponent } from '../../confirmations/confirm-deletion-dialog/confirm-deletion-dialog.component';
import {
  memberCountColumn,
  type SelectionRow,
  selectionActions,
  selectionRow,
  selectionTable,
} from '../../selection/selection-table';
import {
  AddNotificationRuleDialogComponent,
  type NotificationDevices,
} from '../add-notification-rule-dialog/add-notification-rule-dialog.component';
import { NotificationService } from '../notification.service';

/**
 * The rules are kept in the row because removal needs their ids, not just the id of the address.
 */
interface AddressRow extends SelectionRow {
  addressId: number;
  addressValue: string;
  rules: NotificationRuleDto[];
}

/** The addresses that are notified about some of the selected devices. A reader's devices are shown but never changed. */
@Component({
  selector: 'quillmark-edit-notification',
  imports: [DatatableComponent],
  templateUrl: './edit-notification-dialog.component.html',
  styleUrl: './edit-notification-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditNotificationDialogComponent extends DialogContent<NotificationDevices> {
  private readonly itemEntityServices = inject(ItemEntityServices);
  private readonly notificationService = inject(NotificationService);
  private readonly dialogService = inject(DialogService);

  private readonly devices = computed(() => this.itemEntityServices.withIds(this.data.type, this.data.deviceIds));
  /**
   * Taken from the devices found in the cache, so a selected id that is not cached is not
   * permitted either.
   */
  private readonly permittedIds = computed(() =>
    this.devices()
      .filter(({ role }) => role !== 'READER')
      .map(({ id }) => id),
  );

  protected readonly progress = this.notificationService.progress;
  /**
   * Each list in the map holds at least one rule, so the first can give the address its text. Of
   * selected devices 1, 2 and 3, with address 7 on 1 and 3, one row results whose rules belong to
   * 1 and 3. Rows are sorted by that text; a missing one counts as empty.
   */
  protected readonly rows = computed<AddressRow[]>(() => {
    const byAddress = this.notificationService.generateAddressMap(
      this.devices().flatMap((device) => device.notifications ?? []),
    );
    return [...byAddress]
      .map(([addressId, rules]) => ({
        ...selectionRow(
          rules.map(({ collarId }) => collarId),
          this.data.deviceIds,
        ),
        addressId,
        addressValue: rules[0].notificationAddressValue ?? '',
        rules,
      }))
      .sort((first, second) => first.addressValue.localeCompare(second.addressValue));
  });

  protected readonly config: DatatableConfig<AddressRow> = {
    ...selectionTable,
    uniqueId: 'manage_notifications_tarvola',
    title: 'Manage Notifications',
    // The rows are new objects after every recomputation, so the address id is what identifies a
    // row.
    trackBy: (_index, { addressId }) => addressId,
    columns: [
      { fieldName: 'addressValue', headerName: 'Address', columnId: 0 },
      { ...memberCountColumn('Collars'), columnId: 1 },
    ],
    headerIconButtons: [
      {
        icon: 'add_alert',
        hoverText: 'Add new notification to all selected collars',
        // With readers' devices alone there is nothing to add to. It is a function, so the answer
        // can change with the cache.
        doHide: () => this.permittedIds().length === 0,
        onClick: () => this.addAddress(),
      },
      { icon: 'close', hoverText: 'Close', onClick: () => this.close() },
    ],
    rowActions: selectionActions(
      { onClick: (row) => this.addToAll(row) },
      { onClick: (row) => this.removeFromAll(row) },
    ),
  };

  private addAddress(): void {
    this.dialogService.openWide(AddNotificationRuleDialogComponent, {
      data: { deviceIds: this.permittedIds(), type: this.data.type },
    });
  }

  /**
   * Fills the gaps only, so that no device gets a second rule for the address. With devices 1, 2
   * and 3 selected, 3 being a reader's and 1 already a member, just 2 is sent. If none is left,
   * addRules() returns without a request.
   */
  private addToAll({ addressId, memberIds }: AddressRow): void {
    this.notificationService.addRules(
      this.permittedIds().filter((id) => !memberIds.includes(id)),
      addressId,
    );
  }

  /**
   * The dialog is given the address id, whereas the deletion works on rules. These are filtered on
   * confirmation, so the roles known at that moment count, and rules of readers' devices stay.
   */
  private removeFromAll({ addressId, rules }: AddressRow): void {
    this.dialogService.open(ConfirmDeletionDialogComponent, {
      data: { ids: [addressId], type: 'notification' },
      afterConfirm: () =>
        this.notificationService.deleteRules(rules.filter(({ collarId }) => this.permittedIds().includes(collarId))),
    });
  }
}

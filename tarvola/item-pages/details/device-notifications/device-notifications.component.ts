/*
 * Hands the notification service to the template and opens the dialog that adds rules for the
 * device shown. The rules themselves are not kept here; this component contributes only the device
 * and its kind.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { LongRangeDeviceDto } from '#common/records/items/device';
import { AddNotificationRuleDialogComponent } from '#web/items/notifications/add-notification-rule-dialog/add-notification-rule-dialog.component';
import { NotificationService } from '#web/items/notifications/notification.service';
import { NotificationsDetailsComponent } from '#web/items/notifications/notifications-details/notifications-details.component';
import { DialogService } from '#web/shared/dialog/dialog.service';

/** The notification rules of a collar or trap, for a user who may change them. */
@Component({
  selector: 'quillmark-device-notifications',
  imports: [NotificationsDetailsComponent],
  templateUrl: './device-notifications.component.html',
  host: { style: 'display: grid; grid-template: 100% / 100%; height: 100%' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceNotificationsComponent {
  /**
   * Has to match the device, because both go into the dialog's data side by side and nothing here
   * compares them.
   */
  readonly type = input.required<'collar' | 'trap'>();
  readonly device = input.required<LongRangeDeviceDto>();

  protected readonly notificationService = inject(NotificationService);
  private readonly dialogService = inject(DialogService);

  /**
   * The dialog takes a list of ids, here with a single entry: device 12 gives [12]. The inputs are
   * read on the call, so the rule is for the device shown at that moment.
   */
  protected addRules(): void {
    const data = { deviceIds: [this.device().id], type: this.type() };
    this.dialogService.openWide(AddNotificationRuleDialogComponent, { data });
  }
}

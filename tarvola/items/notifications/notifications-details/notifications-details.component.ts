import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { NotificationRuleDto } from '#common/records/account/notification';
import { NotificationTableComponent } from '../notification-table/notification-table.component';

/** The notification tile of the collar and trap pages. */
@Component({
  selector: 'table-notifications-details',
  imports: [NotificationTableComponent],
  templateUrl: './notifications-details.component.html',
  styleUrl: './notifications-details.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationsDetailsComponent {
  readonly collarId = input.required<number>();
  readonly rules = input<NotificationRuleDto[]>();
  readonly isAtLeastDataManager = input(false);
  readonly deleteRuleNotification = output<NotificationRuleDto>();
  readonly addNotificationModal = output<number[]>();
}

/*
 * Declares the inputs and outputs of a tile around the notification table; the class holds no
 * logic, so its parent supplies the data and handles what it emits.
 */
import { ChangeDetectionStrategy, Component, input, output, Output } from '@angular/core';
import type { NotificationRuleDto } from '#common/records/account/notification';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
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
  /**
   * There is no default, so this reads as undefined until the parent binds a list, which differs
   * from an empty list.
   */
  readonly rules = input<NotificationRuleDto[]>();
  readonly isAtLeastDataManager = input(false);
  @Output() readonly deleteRuleNotification = new AnswerOutput<NotificationRuleDto>();
  readonly addNotificationModal = output<number[]>();
}

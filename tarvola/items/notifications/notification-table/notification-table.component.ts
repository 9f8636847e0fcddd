/*
 * Shows the rules of one device in a table and lets those who may edit ask for changes. It sends
 * no requests itself: a wish to add or a confirmed deletion goes out as an event, and the parent
 * has to act on it and pass in the new rules.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output, Output } from '@angular/core';
import type { NotificationRuleDto } from '#common/records/account/notification';
import { AnswerOutput } from '#web/shared/dialog/answer-output';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';

/**
 * The columns stand outside the class because they depend on no input; config just chooses among
 * them.
 */
const addressColumn: DatatableColumn<NotificationRuleDto> = {
  fieldName: 'notificationAddressValue',
  headerName: 'Address',
  columnId: 1,
  ellipsis: true,
};
const typeColumn: DatatableColumn<NotificationRuleDto> = {
  fieldName: 'notificationAddressType',
  headerName: 'Type',
  columnId: 2,
};

/** The notification addresses of one device. */
@Component({
  selector: 'table-notification-table',
  imports: [DatatableComponent],
  templateUrl: './notification-table.component.html',
  styleUrl: './notification-table.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationTableComponent {
  private readonly dialogService = inject(DialogService);

  readonly collarId = input.required<number>();
  /**
   * Without a value this is undefined, not an empty list.
   */
  readonly rules = input<NotificationRuleDto[]>();
  readonly isAtLeastDataManager = input(false);
  @Output() readonly deleteRuleNotification = new AnswerOutput<NotificationRuleDto>();
  readonly addNotification = output();

  /**
   * Computed, since the rights may change after the table is built. Without them the type column,
   * the add button and the row action all go together, leaving a plain list of addresses.
   */
  protected readonly config = computed<DatatableConfig<NotificationRuleDto>>(() => {
    const mayEdit = this.isAtLeastDataManager();
    return {
      uniqueId: 'notifications_tarvola',
      title: 'Notifications',
      columns: mayEdit ? [addressColumn, typeColumn] : [addressColumn],
      disablePagination: true,
      disableEditColumns: true,
      disableDragColumns: true,
      sort: { internal: true },
      // Goes by the id of the rule, so a row keeps its identity when a reload brings new objects.
      trackBy: (_index, { id }) => id,
      headerIconButtons: [
        {
          icon: 'add_alert',
          hoverText: 'Add a new notification',
          doHide: !mayEdit,
          onClick: () => this.addNotification.emit(),
        },
      ],
      rowActions: mayEdit
        ? [
            {
              label: 'Delete notification',
              matIcon: 'close',
              color: 'warn',
              onClick: (rule) => this.confirmDeletion(rule),
            },
          ]
        : [],
    };
  });

  /**
   * A required input throws when read before it is set. Here collarId is read on a click, by which
   * time the parent has bound it.
   */
  private confirmDeletion(rule: NotificationRuleDto): void {
    this.dialogService.open(ConfirmDeleteComponent, {
      data: {
        title: 'Delete notification',
        bodyText: `Are you sure you want to disconnect sending notification to ${rule.notificationAddressValue} from collar ${this.collarId()}?`,
      },
      // The whole rule is emitted, not its id, because NotificationService.deleteRule() also needs
      // the collarId to refresh the right device.
      afterConfirm: () => this.deleteRuleNotification.emit(rule),
    });
  }
}

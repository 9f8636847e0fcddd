/*
 * Shows the selected drop-offs as a table with their collars' shares. The rows come from
 * DropOffCommandService, and picking or removing a drop-off goes back to it as an edit, after
 * which the table follows from its signals. Shares are not changed here: a click in their cell is
 * passed to the parent as an output that names the collar and, for an existing share, its email
 * and present role.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { ShareDto } from '#common/records/items/share';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { Translator } from '#web/shared/format/translator';
import type { ListActionEvent } from '#web/table/cells/display/list-with-actions/datatable-list-with-actions.component';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { RemoteCommandsService } from '../../remote-commands.service';
import { DropOffCommandService } from '../drop-off-command.service';
import type { DropOffSelectionRow } from '../drop-off-row';

/**
 * Names a share by collar and email. The old role is the one held when the button was clicked.
 */
export interface CollarShare {
  idDevice: number;
  email: string;
  oldRole?: ShareDto['role'];
}

/** The drop-offs that a release would fire, and the button that starts it. */
@Component({
  selector: 'rc-dropoff-schedule',
  imports: [AlertComponent, DatatableComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './drop-off-schedule.component.html',
  styleUrl: './drop-off-schedule.component.scss',
  host: { class: 'stack' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DropoffScheduleComponent {
  /**
   * When true, the action that removes a row is hidden, and the list of shares is told the same.
   */
  readonly readonly = input(false);
  /** Those that the drop-off cell offers. */
  readonly dropOffIds = input<readonly number[]>([]);

  readonly addShare = output<number>();
  readonly editShare = output<CollarShare>();
  readonly deleteShare = output<CollarShare>();
  readonly submitFireDropOff = output();

  private readonly dialogService = inject(DialogService);
  protected readonly builder = inject(RemoteCommandsService);
  protected readonly dropOffs = inject(DropOffCommandService);

  /**
   * Explains only a release that is not offered. The other conditions of isDropOffEnabled, such as
   * missing permission, do not change this text.
   */
  protected readonly fireDropOffTooltip = computed(() =>
    this.dropOffs.isReleaseOffered() ? 'Fire Drop Off for selection' : 'The DropOff does not have radio firing enabled',
  );

  /**
   * Must stay above config, whose initialiser reads it. Values that can change are passed as
   * functions, since the inputs still have their defaults when this field is built.
   */
  private readonly columns: DatatableColumn<DropOffSelectionRow>[] = [
    { columnId: 0, fieldName: 'idDevice', headerName: 'Collar ID' },
    { columnId: 1, fieldName: 'animalName', headerName: 'Animal', headerHoverText: 'Currently assigned animal' },
    {
      columnId: 2,
      fieldName: 'deviceMetaInformation',
      headerName: 'Last Reception',
      headerHoverText: 'Time of last received message',
      // Shows the time in UTC, not in the user's time zone.
      translator: (row) => Translator.utcDate(row.deviceMetaInformation.lastReception),
    },
    {
      columnId: 3,
      fieldName: 'dropOff',
      headerName: 'Drop Off ID',
      headerHoverText: 'Attached Drop Off',
      component: {
        name: 'DatatableDropOffComponent',
        input: { row: (row) => row, dropOffIds: () => this.dropOffIds() },
        output: { addDropOffId: ({ dropOffId }, row) => this.dropOffs.addDropOff(row, dropOffId) },
      },
    },
    { columnId: 4, fieldName: 'dropOffType' },
    {
      columnId: 5,
      fieldName: 'admins',
      headerHoverText: 'Owners and Admins of the collars only in Admin Tools',
      component: {
        name: 'DatatableListWithActionsComponent',
        input: {
          // A plain value here would freeze the default, false, for the life of the component.
          readonly: () => this.readonly(),
          settings: ({ admins }) => ({
            list: admins,
            showAddButton: true,
            showEditButton: true,
            showDeleteButton: true,
            // The list shows email and role, while copying yields the email alone.
            toStringTranslator: ({ email, role }: ShareDto) => `${email}, ${role}`,
            toClipboardTranslator: ({ email }: ShareDto) => email,
          }),
        },
        output: { buttonClicked: (event: ListActionEvent<ShareDto>, row) => this.onShareAction(event, row) },
      },
    },
  ];

  /**
   * With sorting off, the rows keep the order of the service, so the two drop-offs of a collar
   * stay next to each other. With paging off, all that a release would fire is in one view.
   */
  protected readonly config: DatatableConfig<DropOffSelectionRow> = {
    uniqueId: 'drop_off_remote_command',
    title: 'Current Selection',
    columns: this.columns,
    disablePagination: true,
    disableEditColumns: true,
    disableSort: true,
    // The collar id alone would repeat for a collar with two drop-offs, whereas "7 internal" and
    // "7 external" stay apart.
    trackBy: (_index, { idDevice, dropOffType }) => `${idDevice} ${dropOffType}`,
    rowActions: [
      {
        label: 'Remove from selection',
        matIcon: 'close',
        color: 'warn',
        doHide: () => this.readonly(),
        // The row is not removed by the click itself, only once the user has confirmed.
        onClick: (row) => this.askToRemove(row),
      },
    ],
  };

  private askToRemove(row: DropOffSelectionRow): void {
    // Removal concerns the selection only: it adds an edit in the service and sends nothing to the
    // collar.
    this.dialogService.open(ConfirmationDialogComponent, {
      data: { title: 'Remove Drop Off', message: 'Are you sure to remove this Drop Off from the selection?' },
      afterConfirm: () => this.dropOffs.remove(row),
    });
  }

  private onShareAction({ type, element }: ListActionEvent<ShareDto>, { idDevice }: DropOffSelectionRow): void {
    // An addition has no share yet, so it carries just the collar id. Otherwise the type picks the
    // output by name, as "edit" leads to editShare and "delete" to deleteShare, so a new type
    // needs an output named to match. Without an element nothing is emitted.
    if (type === 'add') this.addShare.emit(idDevice);
    else if (element) this[`${type}Share`].emit({ idDevice, email: element.email, oldRole: element.role });
  }
}

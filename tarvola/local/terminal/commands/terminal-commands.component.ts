/*
 * Turns the collar entries of a terminal into table rows and offers to create, edit, view or
 * remove the command stored for each. The rows carry the role and the command, and the actions
 * read only these to decide whether they are hidden or blocked. An objection is a text or a falsy
 * value, so checks are chained with || and the first text wins. Creating, editing and viewing all
 * end in openModal, and removing ends in removeCommands; both ask again whether the terminal is
 * busy before they change anything.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { type CommandContent, CommandContentService } from '#web/table/cells/commands/command-content.service';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { TerminalAddBarComponent } from '../add-bar/terminal-add-bar.component';
import { rowActions, selectionButtons } from '../table-actions';
import { collarEntries, hasCommand } from '../terminal-entries';
import { hasRole } from '../terminal-roles';
import { collarColumns, type CollarRow, TerminalView } from '../terminal-view';

interface CommandRow extends CollarRow {
  hasDeviceManager: boolean;
  internalDropOffId?: number;
  externalDropOffId?: number;
  /**
   * Undefined when the terminal stores no command for the collar; the actions and the command
   * column take this as their test.
   */
  commandRow?: CommandContent & { idCommand: number };
}

/**
 * One command in the selection is enough, so a mixed selection counts as having commands.
 */
const someHaveCommand = (rows: readonly CommandRow[]) => rows.some(({ commandRow }) => commandRow);

/**
 * These checks return the objection itself or false, which lets them be joined with || in the
 * actions below.
 */
const lacksRole = ({ hasDeviceManager }: CommandRow) => !hasDeviceManager && 'Need at least Device Manager permission';
const lacksCommand = ({ commandRow }: CommandRow) => !commandRow && 'No terminal command stored for this collar';
/**
 * A single row without the role blocks the action for the whole selection; such rows are not
 * skipped.
 */
const someLackRole = (rows: readonly CommandRow[]) =>
  rows.some(lacksRole) && 'Need at least Device Manager permission for all selected collars';

/** The collars of a handheld terminal, each with the command that waits for it. */
@Component({
  selector: 'desktop-terminal-commands',
  imports: [DatatableComponent, TerminalAddBarComponent],
  providers: [TableSelectionService],
  templateUrl: '../collar-table.html',
  styleUrl: '../terminal-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TerminalCommandsComponent extends TerminalView<CommandRow> {
  private readonly commandContent = inject(CommandContentService);

  protected readonly rows = computed(() =>
    collarEntries(this.deviceConnection()).map((entry): CommandRow => {
      const { deviceId, writeParameterCommand, schedules } = entry;
      // May be undefined for a collar that the user's entities do not include, hence the optional
      // reads of its drop-off ids.
      const collar = this.collarOf(entry);
      return {
        ...this.collarRow(entry),
        hasDeviceManager: hasRole('DEVICE_MANAGER', collar),
        internalDropOffId: collar?.internalDropOffId,
        externalDropOffId: collar?.externalDropOffId,
        commandRow: hasCommand(entry)
          ? { idCommand: deviceId, parameterDataList: writeParameterCommand, schedules }
          : undefined,
      };
    }),
  );

  /**
   * Holds the text or false, so it can stand last in a chain of objections.
   */
  private readonly busy = computed(() => this.isTerminalBusy() && 'Terminal is busy');

  protected readonly datatableConfig = this.table({
    uniqueId: 'terminal_commands_local',
    title: 'Commands',
    noDataText: 'No collars stored on this terminal',
    combineActionsThreshold: 4,
    columns: [
      ...collarColumns,
      this.dropOffColumn('internalDropOffId', 'Int. DO', 'Internal Drop Off'),
      this.dropOffColumn('externalDropOffId', 'Ext. DO', 'External Drop Off'),
      {
        fieldName: 'commandRow',
        headerName: 'Command',
        headerHoverText: 'Terminal command stored on the terminal for this collar.',
        // An empty combined string also becomes a dash, not just a missing command.
        translator: ({ commandRow }) =>
          this.commandContent.getCombinedString(commandRow, this.provider.parameters()) || '-',
        component: {
          name: 'DatatableCommandContentComponent',
          input: { row: ({ commandRow }) => commandRow, parameters: () => this.provider.parameters() },
          // Without a command the cell falls back to the translator's dash.
          doNotUseColumnComponent: ({ commandRow }) => !commandRow,
        },
      },
    ],
    rowActions: rowActions<CommandRow>([
      {
        icon: 'send',
        label: 'New terminal command',
        // The opposite test to that of the edit action, so a row shows exactly one of the two.
        isHidden: ({ commandRow }) => Boolean(commandRow),
        objection: (row) => lacksRole(row) || this.busy(),
        run: (row) => this.openModal([row], false),
      },
      {
        icon: 'edit',
        label: 'Edit terminal command',
        isHidden: ({ commandRow }) => !commandRow,
        objection: (row) => lacksRole(row) || this.busy(),
        run: (row) => this.openModal([row], false),
      },
      {
        icon: 'visibility',
        label: 'View terminal command',
        // Viewing changes nothing on the terminal, so being busy is no objection here, and
        // openModal lets read-only calls through as well.
        objection: (row) => lacksRole(row) || lacksCommand(row),
        run: (row) => this.openModal([row], true),
      },
      {
        icon: 'delete',
        label: 'Remove terminal command',
        objection: (row) => lacksRole(row) || lacksCommand(row) || this.busy(),
        run: (row) => this.removeCommands([row]),
      },
    ]),
    headerIconButtons: selectionButtons(this.selectedRows, [
      {
        icon: 'send',
        label: 'New terminal command for selected collars',
        isHidden: someHaveCommand,
        // This button is hidden once any selected collar has a command. With three collars of
        // which one has a command, only the edit button appears, and it opens the dialog for all
        // three.
        objection: (rows) => someLackRole(rows) || this.busy(),
        run: (rows) => this.openModal(rows, false),
      },
      {
        icon: 'edit',
        label: 'Edit terminal command for selected collars',
        isHidden: (rows) => !someHaveCommand(rows),
        objection: (rows) => someLackRole(rows) || this.busy(),
        run: (rows) => this.openModal(rows, false),
      },
      {
        icon: 'delete',
        label: 'Remove terminal command from selected collars',
        // The missing command is reported before the busy state is looked at, because waiting
        // would not help when there is nothing to remove.
        objection: (rows) =>
          someLackRole(rows) ||
          (someHaveCommand(rows) ? this.busy() : 'No terminal command stored for selected collars'),
        run: (rows) => this.removeCommands(rows),
      },
    ]),
  });

  private dropOffColumn(
    fieldName: 'internalDropOffId' | 'externalDropOffId',
    headerName: string,
    headerHoverText: string,
  ): DatatableColumn<CommandRow> {
    // A missing or zero id opens nothing.
    const showInformation = (dropOffId?: number) => dropOffId && void this.provider.openDropOffInfoModal(dropOffId);
    return {
      fieldName,
      headerName,
      headerHoverText,
      translator: (row) => row[fieldName] || '-',
      icons: [
        {
          matIcon: 'devices_other',
          hoverText: () => 'Drop Off Information',
          // Hides the icon exactly where the translator shows a dash.
          doHide: (row) => !row[fieldName],
          onClick: (row) => showInformation(row[fieldName]),
        },
      ],
    };
  }

  /** For several collars the dialog starts empty. */
  private openModal(rows: readonly CommandRow[], readonly: boolean): void {
    // The terminal may have become busy since the button was drawn, so this is checked again for
    // dialogs that can write.
    if (rows.length === 0 || (!readonly && this.isTerminalBusy())) return;
    // Read once before the dialog opens, so the commands are written to the terminal it was opened
    // for even if the component's input changes meanwhile.
    const terminal = this.deviceConnection();
    // One row fills the dialog with its stored schedules and parameters. Several rows may differ,
    // so none of them is used.
    const only = rows.length === 1 ? rows[0].terminalItem : undefined;
    void this.provider.openRemoteCommandModal({
      selectedDeviceIds: rows.map(({ collarId }) => collarId),
      schedules: only?.schedules,
      parameterDataList: only?.writeParameterCommand,
      readonly,
      updateDefault: readonly,
      isTerminal: true,
      remote: false,
      isEditTerminalCommand: someHaveCommand(rows),
      onWriteTerminalCommand: (commands) => this.terminals.writeCommands(terminal, commands),
    });
  }

  private removeCommands(rows: readonly CommandRow[]): void {
    // Repeats the busy check of the buttons at the moment of the click.
    if (this.isTerminalBusy()) return;
    const entries = rows.map(({ terminalItem }) => terminalItem);
    this.terminals.removeCommands(this.deviceConnection(), entries);
  }
}

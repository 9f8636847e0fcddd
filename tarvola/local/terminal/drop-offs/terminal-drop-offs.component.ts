/*
 * Lists the drop-offs stored on a terminal or release transmitter and lets the user remove them.
 * Each row joins up to three sources: the terminal's entry, the drop-off known to the provider and
 * the collar that carries it. The last two can each be missing, so type, role and collar are taken
 * from whichever is there. Removal needs the role for every chosen row and an idle terminal, and
 * then runs through the inherited confirmation.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { TerminalAddBarComponent } from '../add-bar/terminal-add-bar.component';
import { dropOffCarriers } from '../drop-off-carriers';
import { dropOffRemovalQuestion } from '../removal-questions';
import { rowActions, selectionButtons } from '../table-actions';
import { dropOffEntries } from '../terminal-entries';
import { hasRole, roleLabel } from '../terminal-roles';
import { type TerminalRow, TerminalView } from '../terminal-view';

interface DropOffRow extends TerminalRow {
  dropOffId: number;
  dropOffType: string;
  role: string;
  /**
   * Stays undefined when neither the drop-off nor a carrying collar is known; the column then
   * shows a dash.
   */
  collarId?: number;
  hasDataManager: boolean;
}

/**
 * Partial, so that an unlisted type gives undefined and the row can fall back to the type found
 * through the collar.
 */
const typeLabels: Partial<Record<string, string>> = { INTERNAL: 'Internal', EXTERNAL: 'External' };

/** The drop-offs that a handheld terminal or release transmitter can fire. */
@Component({
  selector: 'desktop-terminal-drop-offs',
  imports: [DatatableComponent, TerminalAddBarComponent],
  providers: [TableSelectionService],
  templateUrl: './terminal-drop-offs.component.html',
  styleUrl: '../terminal-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TerminalDropOffsComponent extends TerminalView<DropOffRow> {
  /**
   * Passed on to dropOffEntries, since the entries are picked according to the kind of device.
   */
  readonly isReleaseTransmitter = input(false);

  protected readonly rows = computed(() => {
    // Built once per computation and not per row, as it goes through all collars.
    const carriers = dropOffCarriers(this.provider.collarEntities());
    return dropOffEntries(this.deviceConnection(), this.isReleaseTransmitter()).map((terminalItem): DropOffRow => {
      const dropOffId = terminalItem.deviceId;
      // Undefined for a drop-off that the user has no direct access to.
      const dropOff = this.provider.dropOffEntities().find(({ id }) => id === dropOffId);
      const carrier = carriers.get(dropOffId);
      // The drop-off's own values come first and the collar fills the gaps. Drop-off 501 without a
      // record of its own, carried outside on collar 77, gets type External and collar 77.
      return {
        ...this.terminalRow(terminalItem),
        dropOffId,
        dropOffType: typeLabels[dropOff?.type ?? ''] ?? carrier?.type ?? '-',
        role: roleLabel(dropOff, carrier?.collar),
        collarId: dropOff?.collarId ?? carrier?.collar.id,
        hasDataManager: hasRole('DATA_MANAGER', dropOff, carrier?.collar),
      };
    });
  });

  protected readonly datatableConfig = this.table({
    uniqueId: 'terminal_drop_offs_local',
    title: 'Drop Off',
    noDataText: 'No drop offs stored on this terminal',
    columns: [
      { fieldName: 'dropOffId', headerName: 'Drop Off ID' },
      { fieldName: 'dropOffType', headerName: 'Drop Off Type' },
      { fieldName: 'role', headerName: 'Drop Off Role' },
      { fieldName: 'collarId', headerName: 'Collar', translator: ({ collarId }) => collarId ?? '-' },
    ],
    rowActions: rowActions<DropOffRow>([
      {
        icon: 'delete',
        label: 'Remove drop off from terminal',
        // The missing role is reported before the busy state, because waiting would not remove it.
        objection: ({ hasDataManager }) =>
          hasDataManager
            ? this.isTerminalBusy() && 'Cannot remove drop off while terminal is busy'
            : 'Need at least Data Manager permission',
        run: (row) => this.remove([row]),
      },
    ]),
    headerIconButtons: selectionButtons(this.selectedRows, [
      {
        icon: 'delete',
        label: 'Remove selected drop offs from terminal',
        // One drop-off without the role blocks the whole selection. An empty selection would pass
        // this test, but the selection buttons are hidden then.
        objection: (rows) =>
          rows.every(({ hasDataManager }) => hasDataManager)
            ? this.isTerminalBusy() && 'Cannot remove drop offs while terminal is busy'
            : 'Need at least Data Manager permission for all selected drop offs',
        run: (rows) => this.remove(rows),
      },
    ]),
  });

  private remove(rows: readonly DropOffRow[]): void {
    // The removal is handed over as a callback, so it can wait for the answer to the question.
    this.confirmRemoval(rows, dropOffRemovalQuestion, (terminal, ids) => this.terminals.removeDropOffs(terminal, ids));
  }
}

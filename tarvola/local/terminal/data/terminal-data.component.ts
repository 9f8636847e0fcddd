/*
 * Turns the collar entries of a terminal into table rows and lets the user download their data,
 * view it or remove the collars. Download progress is not kept in the rows: the columns ask the
 * download service for it by terminal, type and collar. Both download actions pass through
 * download, which drops the rows that cannot be fetched now. Removal goes through the inherited
 * confirmation with the matching question.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataDownloadService } from '../../download/data-download.service';
import type { DataState } from '../../download/download-state';
import { hoursSinceRead } from '../../download/view-window';
import { TerminalAddBarComponent } from '../add-bar/terminal-add-bar.component';
import { collarRemovalQuestion } from '../removal-questions';
import { rowActions, selectionButtons } from '../table-actions';
import { collarEntries, hasAnyData } from '../terminal-entries';
import { hasRole } from '../terminal-roles';
import { collarColumns, type CollarRow, TerminalView } from '../terminal-view';
import { dataColumns } from './data-columns';

interface DataRow extends CollarRow {
  hasDataManager: boolean;
  /**
   * Also part of canDownload, so a collar without data is never sent for download.
   */
  hasAnyData: boolean;
}

/**
 * Returns the objection text or false, so that it can start a chain of || checks.
 */
const lacksRole = ({ hasDataManager }: DataRow) => !hasDataManager && 'Need at least Data Manager permission';
/**
 * One collar without the role blocks the action for the whole selection.
 */
const someLackRole = (rows: readonly DataRow[]) =>
  rows.some(lacksRole) && 'Need at least Data Manager permission for all selected collars';

/** The collars of a handheld terminal, each with the data that the terminal has fetched from it. */
@Component({
  selector: 'desktop-terminal-data',
  imports: [DatatableComponent, TerminalAddBarComponent],
  providers: [TableSelectionService],
  templateUrl: '../collar-table.html',
  styleUrl: '../terminal-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TerminalDataComponent extends TerminalView<DataRow> {
  private readonly downloads = inject(DataDownloadService);

  /**
   * The role comes from the collar that the provider knows, and the data flag from the terminal's
   * entry.
   */
  protected readonly rows = computed(() =>
    collarEntries(this.deviceConnection()).map((entry): DataRow => ({
      ...this.collarRow(entry),
      hasDataManager: hasRole('DATA_MANAGER', this.collarOf(entry)),
      hasAnyData: hasAnyData(entry),
    })),
  );

  protected readonly datatableConfig = this.table({
    uniqueId: 'terminal_data_local',
    title: 'Data',
    noDataText: 'No collars stored on this terminal',
    combineActionsThreshold: 3,
    columns: [
      ...collarColumns,
      ...dataColumns(
        (row, dataType) => this.stateOf(row, dataType),
        (row, dataType) => this.viewEvents(row, dataType),
      ),
    ],
    rowActions: rowActions<DataRow>([
      {
        icon: 'download',
        label: 'Download data from terminal',
        // The order matters: canDownload is also false for a row without data, so the missing data
        // must be reported first or the user would read that a download is in progress.
        objection: (row) =>
          lacksRole(row) ||
          (!row.hasAnyData && 'No data stored on terminal for this collar') ||
          (!this.canDownload(row) && 'Download already in progress') ||
          (this.terminals.isBusy() && 'Terminal is busy'),
        run: (row) => this.download([row]),
      },
      {
        icon: 'delete',
        label: 'Remove collar from terminal',
        // Removal asks whether this terminal is busy, while the download actions use the service's
        // check that takes no terminal.
        objection: (row) => lacksRole(row) || (this.isTerminalBusy() && 'Cannot remove collar while terminal is busy'),
        run: (row) => this.remove([row]),
      },
    ]),
    headerIconButtons: selectionButtons(this.selectedRows, [
      {
        icon: 'download',
        label: 'Download data from terminal for selected collars',
        // One collar with data that is not pending is enough to enable the button, as the others
        // are left out in download. The role is stricter and must hold for every selected collar.
        objection: (rows) =>
          someLackRole(rows) ||
          (!rows.some((row) => row.hasAnyData) && 'No data stored on terminal for selected collars') ||
          (this.terminals.isBusy() && 'Terminal is busy') ||
          (!rows.some((row) => this.canDownload(row)) && 'Download already in progress'),
        run: (rows) => this.download(rows),
      },
      {
        icon: 'delete',
        label: 'Remove selected collars from terminal',
        objection: (rows) =>
          someLackRole(rows) || (this.isTerminalBusy() && 'Cannot remove collars while terminal is busy'),
        run: (rows) => this.remove(rows),
      },
    ]),
  });

  /**
   * The terminal id is read at each call, so the cells follow the terminal that is currently
   * displayed.
   */
  private stateOf({ collarId }: CollarRow, dataType: DataState['dataType']) {
    return this.downloads.getDataState(this.terminalId(), dataType, collarId);
  }

  /**
   * Any pending download of the collar on this terminal blocks it as a whole, whatever its type,
   * because a download is requested per collar and not per type.
   */
  private canDownload(row: DataRow): boolean {
    return (
      row.hasAnyData && !this.downloads.pending(this.terminalId()).some(({ collarId }) => collarId === row.collarId)
    );
  }

  private download(rows: readonly DataRow[]): void {
    // Of the selected collars 11, 12 and 13, with 12 already pending, only 11 and 13 are passed
    // on.
    const entries = rows.filter((row) => this.canDownload(row)).map(({ terminalItem }) => terminalItem);
    // The state can change between drawing the button and the click, so an empty remainder or a
    // busy service ends the call here.
    if (entries.length === 0 || this.terminals.isBusy()) return;
    this.downloads.onTerminalDownload(this.terminalId(), entries);
  }

  private remove(rows: readonly DataRow[]): void {
    // The callback runs with the terminal and ids supplied by confirmRemoval, not with the rows
    // taken here.
    this.confirmRemoval(rows, collarRemovalQuestion, (terminal, ids) => this.terminals.removeDevices(terminal, ids));
  }

  private viewEvents(row: CollarRow, dataType: DeviceDataType): void {
    // The time since the read limits the view to what is recent. Without a state, an empty object
    // stands in for it.
    this.provider.onViewData(row.collarId, dataType, hoursSinceRead(this.stateOf(row, dataType) ?? {}));
  }
}

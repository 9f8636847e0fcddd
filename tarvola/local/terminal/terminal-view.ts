/*
 * Gives the tables of one terminal a common base, which turns terminal entries into keyed rows,
 * fills in table defaults and asks before entries are removed. A subclass supplies `rows`, and the
 * base joins them with the keys held by the injected `TableSelectionService` to get the ticked
 * rows. The ID of the connected terminal runs through all of this: it is part of each row's key,
 * decides whether the view is busy, and guards a removal that is confirmed late.
 */
import { computed, DestroyRef, Directive, inject, input } from '@angular/core';
import { noop } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { TerminalEntry } from '#common/records/devices/terminal';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { itemColumns } from '#web/items/widgets/item-columns';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { roleLabel } from './terminal-roles';
import { type TerminalRun, TerminalService } from './terminal.service';

export interface TerminalRow {
  /** Another terminal may hold the same collar, which is another row. */
  key: string;
  terminalItem: TerminalEntry;
}

export interface CollarRow extends TerminalRow {
  collarId: number;
  animalName: string;
  role: string;
}

/**
 * The field names have to match the properties that `collarRow` fills.
 */
export const collarColumns: DatatableColumn<CollarRow>[] = [
  { fieldName: 'collarId', headerName: 'Collar ID' },
  { fieldName: 'animalName', headerName: 'Animal' },
  { fieldName: 'role', headerName: 'Role' },
];

/** What the tables of a terminal's tabs have in common. Each provides its own `TableSelectionService`. */
@Directive()
export abstract class TerminalView<Row extends TerminalRow> {
  readonly deviceConnection = input.required<DeviceConnection>();

  private readonly dialogService = inject(DialogService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly selection = inject<TableSelectionService<string, Row>>(TableSelectionService);
  protected readonly provider = inject(DesktopFrontendProviderService);
  protected readonly terminals = inject(TerminalService);

  /**
   * Read inside `selectedRows`, so an implementation that reads signals keeps the selection up to
   * date.
   */
  protected abstract readonly rows: () => Row[];
  protected readonly terminalId = computed(() => this.deviceConnection().deviceId);
  protected readonly isTerminalBusy = computed(() => this.terminals.isTerminalBusy(this.terminalId()));
  /**
   * A selected key without a current row drops out here, though the selection may still hold it.
   */
  protected readonly selectedRows = computed(() => this.rows().filter(({ key }) => this.selection.isSelected(key)));

  /** Puts the check boxes first and numbers the columns, so new ones belong at the end. */
  protected table(config: DatatableConfig<Row>): DatatableConfig<Row> {
    // The tick box takes ID 0, so the three `collarColumns` get 1 to 3.
    const columns: DatatableColumn<Row>[] = [itemColumns.tickBox, ...config.columns];
    return {
      compact: true,
      disablePagination: true,
      disableDragColumns: true,
      disableEditColumns: true,
      sort: { internal: true },
      select: { key: 'key', showInTitle: true },
      // What follows the defaults wins: `config` may override any of them, but the numbered
      // columns come last and replace its own.
      trackBy: (_index, { key }) => key,
      ...config,
      columns: columns.map((column, columnId) => ({ ...column, columnId })),
    };
  }

  /**
   * Undefined when the provider has no collar with this ID, which callers must allow for.
   */
  protected collarOf({ deviceId }: TerminalEntry) {
    return this.provider.collarEntities().find(({ id }) => id === deviceId);
  }

  protected terminalRow(terminalItem: TerminalEntry): TerminalRow {
    // Collar 11 on terminal 901 gets the key "901 11", and "902 11" on terminal 902.
    return { key: `${this.terminalId()} ${terminalItem.deviceId}`, terminalItem };
  }

  protected collarRow(terminalItem: TerminalEntry): CollarRow {
    return {
      ...this.terminalRow(terminalItem),
      collarId: terminalItem.deviceId,
      animalName: this.provider.getAnimalNameByCollarId(terminalItem.deviceId) || '-',
      role: roleLabel(this.collarOf(terminalItem)),
    };
  }

  /** A confirmation that comes when the view has gone, shows another terminal or is busy changes nothing. */
  protected confirmRemoval(
    rows: readonly Row[],
    question: (entries: TerminalEntry[]) => { title: string; message: string },
    remove: (terminal: DeviceConnection, ids: number[]) => TerminalRun,
  ): void {
    if (rows.length === 0 || this.isTerminalBusy()) return;
    const entries = rows.map(({ terminalItem }) => terminalItem);
    const ids = entries.map(({ deviceId }) => deviceId);
    // Kept from the moment of asking, as the input may change to another terminal while the dialog
    // is open.
    const deviceId = this.terminalId();
    this.dialogService.openWide(ConfirmationDialogComponent, {
      data: { ...question(entries), deviceId },
      afterConfirm: () => {
        if (this.destroyRef.destroyed || this.terminalId() !== deviceId || this.isTerminalBusy()) return;
        // The connection is read anew, while the IDs stay those the user was asked about. The
        // empty error handler keeps a failed run from surfacing as an unhandled error.
        remove(this.deviceConnection(), ids).subscribe({ error: noop });
      },
    });
  }
}

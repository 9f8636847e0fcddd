/*
 * Groups the events that were read by collar, shows a table row for each group and, on
 * confirmation, stores or uploads them. The signals for events, collars and failures are the only
 * source: rows, totals, button text and the right to confirm are computed from them, so changing
 * one signal updates the whole dialog. With a bridge, the events go to the shell in portions;
 * without one, they are uploaded in batches, and what fails stays in the table for a retry. While
 * either runs, isUploading blocks confirming, removing and closing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { finalize } from 'rxjs';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { CollarDto } from '#common/records/items/device';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { runNow } from '#web/core/requests/run-now';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { DeviceConnectionService } from '#web/local/page/device-connection.service';
import { alarmingCellStyle } from '#web/shared/colors/indian-color';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { type EventsByCollar, importMessage, type ImportRow, importStatus } from '../import-rows';
import { storeInPortions } from '../store-in-portions';
import { cloudStoringTime, uploadInBatches } from '../upload-in-batches';

export interface CsvImportData {
  target: EventType;
  dtos: readonly AnyEventDto[];
  /** The user's collars, whether the files name them or not. */
  knownCollars: readonly CollarDto[];
  /**
   * Changes only the message above the table, not what can be imported.
   */
  isOffline: boolean;
}

const syncHint = 'Auto upload new data to Tarvola Web';

/** Shows what the files hold for each collar, then hands it to the shell or, in a browser, uploads it. */
@Component({
  selector: 'desktop-csv-import-dialog',
  imports: [CardComponent, DatatableComponent, DialogActionsComponent, MatProgressBarModule],
  templateUrl: './csv-import-dialog.component.html',
  styleUrl: './csv-import-dialog.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CsvImportDialogComponent extends DialogContent<CsvImportData, true> {
  private readonly bridge = inject(RoadService).bridge;
  private readonly deviceConnections = inject(DeviceConnectionService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly snackbar = inject(SnackbarService);
  /**
   * Later field initialisers read this, so it has to stay above them.
   */
  private readonly isLocal = this.bridge !== undefined;

  private readonly collars = signal(new Map(this.data.knownCollars.map((collar) => [collar.id, collar])));
  /**
   * What is still to be handed over. Removing a collar or a partly failed upload replaces the map.
   */
  private readonly events = signal<EventsByCollar>(Map.groupBy(this.data.dtos, ({ idDevice }) => idDevice));
  /**
   * The texts from the last upload by collar ID; they take the place of the usual status.
   */
  private readonly failures = signal<ReadonlyMap<number, string>>(new Map());

  protected readonly title = `${EventTypeHelper.toTitleString(this.data.target)} data import`;
  protected readonly message = importMessage(this.data.target, this.isLocal, this.data.isOffline);
  protected readonly activity = this.isLocal ? 'Importing' : 'Uploading';
  protected readonly isUploading = signal(false);
  protected readonly uploadedCount = signal(0);

  protected readonly rows = computed(() =>
    [...this.events()].map(([collarId, { length }]) => this.rowOf(collarId, length)),
  );
  protected readonly totalUploadCount = computed(() => this.rows().reduce((total, row) => total + row.importCount, 0));
  /**
   * Without rows this is 0 / 0, which gives NaN and falls back to 0. With 1000 of 4501 sent it
   * gives 22.
   */
  protected readonly percentage = computed(
    () => Math.round((100 * this.uploadedCount()) / this.totalUploadCount()) || 0,
  );
  protected readonly confirmText = computed(() => (this.rows().some((row) => row.hasError) ? 'Retry' : 'Import'));
  /**
   * The length is tested as well because every is true for an empty list. A failed row may still
   * be importable, so it does not block a retry.
   */
  protected readonly canConfirm = computed(
    () => !this.isUploading() && this.rows().length > 0 && this.rows().every((row) => row.canImport),
  );

  private readonly syncColumn: DatatableColumn<ImportRow> = {
    fieldName: 'disableSync',
    headerName: 'Synchronize',
    headerHoverText: syncHint,
    // The field says that synchronizing is off while the toggle shows that it is on, hence the
    // negation here and in switchSync.
    translator: ({ disableSync }) => !disableSync,
    toggle: {
      // A collar without a role is not one of the user's, so there is nothing to switch.
      doHide: ({ role }) => !role,
      isDisabled: ({ role }) => role === 'READER',
      hoverText: ({ role }) => (role === 'READER' ? 'Need manager role to edit' : syncHint),
      onToggle: ({ collarId }, isOn) => this.switchSync(collarId, isOn),
    },
  };

  protected readonly config: DatatableConfig<ImportRow> = {
    uniqueId: 'csv_import_collars_tarvola',
    title: 'Collars',
    hideHeader: true,
    disablePagination: true,
    disableEditColumns: true,
    sort: { internal: true },
    // Row objects are built anew with each change, so the collar ID is what identifies a row over
    // time.
    trackBy: (_index, { collarId }) => collarId,
    columns: [
      { fieldName: 'collarId', headerName: 'Collar ID' },
      { fieldName: 'importCount', headerName: 'Data Amount' },
      ...(this.isLocal && this.data.target !== 'CollarLog' ? [this.syncColumn] : []),
      {
        fieldName: 'statusMessage',
        headerName: 'Status',
        cellStyle: (row) => (row.canImport && !row.hasError ? undefined : alarmingCellStyle),
      },
    ],
    rowActions: [
      {
        label: 'Remove',
        matIcon: 'close',
        color: 'warn',
        hoverText: 'Skip data from this collar',
        // Removing a collar midway would change the total that confirm compares with, and an
        // upload would bring the collar back when it sets the remaining events.
        doDisable: () => this.isUploading(),
        onClick: ({ collarId }) => this.remove(collarId),
      },
    ],
  };

  constructor() {
    super();
    // Passes the signal itself, not its value, so that the question depends on the state at the
    // time of leaving.
    askBeforeEnding('An import has not been handed over completely, and would be lost.', this.isUploading);
  }

  protected confirm(): void {
    if (!this.canConfirm()) return;
    if (!this.bridge) {
      void this.upload();
      return;
    }
    this.setUploading(true);
    // All collars go out as one flat list, collar after collar, so the sent count runs over the
    // whole import and can be compared with the total.
    const stored = storeInPortions(this.bridge, this.data.target, [...this.events().values()].flat(), (sent) => {
      this.uploadedCount.set(sent);
      if (sent === this.totalUploadCount()) this.close(true);
    });
    // Runs through finalize on success and on failure alike; otherwise a failed import would leave
    // the dialog locked.
    const finish = () => {
      this.setUploading(false);
      this.deviceConnections.refreshAfterNewEvents();
    };
    runNow(stored.pipe(finalize(finish)));
  }

  private rowOf(collarId: number, importCount: number): ImportRow {
    // A collar that the user does not have yields no role, which importStatus refuses.
    const { role, disableSync, availableEventUploadCount } = this.collars().get(collarId) ?? {};
    const row = {
      collarId,
      importCount,
      role,
      disableSync,
      availableEventUploadCount: availableEventUploadCount ?? undefined,
    };
    const { canImport, statusMessage } = importStatus(row, this.data.target, this.isLocal);
    const failure = this.failures().get(collarId);
    // The failure text hides the status, but canImport still comes from importStatus, so a collar
    // whose allowance is now too small cannot be retried.
    return { ...row, canImport, statusMessage: failure ?? statusMessage, hasError: failure !== undefined };
  }

  private remove(collarId: number): void {
    // Builds a new map, since a signal that gets the same object back does not notify its readers.
    this.events.update((events) => new Map([...events].filter(([id]) => id !== collarId)));
    // Closing without a value tells the opener that nothing was imported.
    if (this.events().size === 0) this.close();
  }

  private changeCollar(id: number, changes: Partial<CollarDto>): void {
    // The bare ID comes first so that an unknown collar also gets a valid entry; the changes come
    // last so that they win.
    this.collars.update((collars) => new Map(collars).set(id, { id, ...collars.get(id), ...changes }));
  }

  private switchSync(collarId: number, isOn: boolean): void {
    // The toggle moves at once and is set back if the shell refuses: switching on sets disableSync
    // to false, and an error makes it true again.
    this.changeCollar(collarId, { disableSync: !isOn });
    this.bridge?.item[isOn ? 'enableCollarSync' : 'disableCollarSync'](collarId).subscribe({
      next: () => this.deviceConnections.refreshDevicesAndCollars(),
      error: () => this.changeCollar(collarId, { disableSync: isOn }),
    });
  }

  private async upload(): Promise<void> {
    // A retry reports only its own rows, so the count of the run before must go.
    this.uploadedCount.set(0);
    this.setUploading(true);
    const { remaining, failures } = await uploadInBatches(
      this.events(),
      (batch) => this.provider.uploadPositions(batch),
      (count) => this.uploadedCount.update((sum) => sum + count),
    );
    this.setUploading(false);

    const uploaded = this.uploadedCount();
    if (uploaded > 0) {
      this.deviceConnections.refreshAfterNewEvents();
      // Uploaded events are requested only after this delay, which gives the cloud time to store
      // them.
      setTimeout(() => this.provider.showNewEvents(), cloudStoringTime);
    }
    if (failures.size === 0) {
      this.snackbar.success(`Uploaded ${uploaded} ${uploaded === 1 ? 'position' : 'positions'} successfully.`);
      this.close(true);
      return;
    }

    // Has to run before the remaining events are set, because importCount must still be the count
    // before the upload. With 4500 rows, 1500 remaining and an allowance of 5000, 3000 were sent
    // and 2000 are left.
    for (const { collarId, importCount, availableEventUploadCount: allowance } of this.rows()) {
      const sent = importCount - (remaining.get(collarId)?.length ?? 0);
      if (allowance !== undefined)
        this.changeCollar(collarId, { availableEventUploadCount: Math.max(0, allowance - sent) });
    }
    // From here on the table and the next confirmation cover only what was not uploaded.
    this.events.set(remaining);
    this.failures.set(failures);
    // Only the first failure goes into the notice; the table shows each one in its row. The map is
    // not empty here, as that case has returned above.
    const [[collarId, text]] = failures;
    this.snackbar.error(
      `${uploaded > 0 ? `Uploaded ${uploaded} positions. ` : ''}Upload failed for collar ${collarId}: ${text}`,
    );
  }

  private setUploading(isUploading: boolean): void {
    this.isUploading.set(isUploading);
    // Keeps Escape and a click beside the dialog from closing it midway.
    this.dialogRef.disableClose = isUploading;
  }
}

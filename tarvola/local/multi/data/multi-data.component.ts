/*
 * Lists several devices in a table, with one row for each device and one column for each type of
 * data that at least one of them reports. The columns follow from the connections, while the cells
 * and icons ask the download service for its state. Downloads, retries and cancellations are
 * handed to that service, and deletions to another, so the component keeps no progress of its own.
 * A deletion has to pass a confirmation dialog first.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { AreYouSureComponent } from '#web/shared/dialogs/are-you-sure/are-you-sure.component';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { DataDownloadService } from '../../download/data-download.service';
import { eventTableTitle, uncountedMortalityHint } from '../../download/data-kinds';
import { DataDeletionService } from '../../sidebar/data/data-deletion.service';

/** What each of several devices holds, and how its downloads stand. */
@Component({
  selector: 'desktop-multi-data',
  imports: [DatatableComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  // The shared selection belongs to the table of devices.
  providers: [TableSelectionService],
  templateUrl: './multi-data.component.html',
  styleUrl: '../../sidebar/device-tab.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MultiDataComponent {
  readonly deviceConnections = input.required<readonly DeviceConnection[]>();
  readonly allLoaded = input(true);

  private readonly dialogService = inject(DialogService);
  private readonly downloads = inject(DataDownloadService);
  private readonly deletion = inject(DataDeletionService);

  /**
   * The comparison by joined text keeps the old array while the types stay the same, so that a new
   * amount alone does not rebuild the table configuration. Order counts: the same types in another
   * order are a change.
   */
  private readonly dataTypes = computed(
    () => [
      ...new Set(this.deviceConnections().flatMap(({ availableData = [] }) => availableData.map(({ type }) => type))),
    ],
    { equal: (first, second) => first.join() === second.join() },
  );

  /**
   * The callbacks for cells and actions are only created here and run later, with the row they
   * belong to.
   */
  protected readonly datatableConfig = computed((): DatatableConfig<DeviceConnection> => ({
    uniqueId: 'multi-data-available',
    title: 'Data Overview',
    disablePagination: true,
    disableEditColumns: true,
    sort: { internal: true },
    trackBy: (_index, { deviceId }) => deviceId,
    columns: [
      { fieldName: 'deviceId', headerName: 'ID', sticky: 'start' },
      ...this.dataTypes().map((dataType) => this.dataColumn(dataType)),
    ],
    rowActions: [
      {
        label: 'Download Position and Event Data',
        matIcon: 'download',
        onClick: ({ deviceId }) => this.downloads.onNormalDownload(deviceId),
      },
      {
        label: 'Download Motion Data',
        matIcon: 'download',
        onClick: ({ deviceId }) => this.downloads.onMotionDownload(deviceId),
      },
      {
        label: 'Delete Data',
        matIcon: 'delete',
        color: 'warn',
        // The same text decides both whether the action is disabled and what its tooltip says, so
        // a disabled action has its reason at hand.
        doDisable: (row) => !!this.deletion.objection(row),
        disabledHoverText: (row) => this.deletion.objection(row),
        onClick: (row) => this.deleteData(row),
      },
    ],
  }));

  protected onDownloadAll(): void {
    // Until everything is loaded no download starts, not even for the devices that are already
    // there.
    if (!this.allLoaded()) return;
    // This is the same call as the row action for position and event data. Motion data has to be
    // started for each row.
    for (const { deviceId } of this.deviceConnections()) this.downloads.onNormalDownload(deviceId);
  }

  private dataColumn(dataType: DeviceDataType): DatatableColumn<DeviceConnection> {
    const isMortality = dataType === 'MORTALITY';
    // An entry without a finite amount counts as not held, but an amount of 0 is held and shown as
    // such.
    const held = ({ availableData }: DeviceConnection) =>
      availableData?.find(({ type, amount }) => type === dataType && Number.isFinite(amount));
    // Looked up anew on each call, so that the icons follow the download as it proceeds.
    const state = ({ deviceId }: DeviceConnection) => this.downloads.getDataState(deviceId, dataType);
    return {
      fieldName: dataType,
      headerName: eventTableTitle(dataType) ?? dataType,
      translator: (row) => {
        const entry = held(row);
        // Amount 12 with unit "events" gives "12 events"; without a unit the trailing space is
        // trimmed and "12" remains.
        if (entry) return `${entry.amount} ${entry.unit ?? ''}`.trim();
        // For mortality a missing amount means that the number is not known, which the hover text
        // explains; for other types a dash is enough.
        return isMortality ? '?' : '—';
      },
      // Sorting goes by number and not by the shown text, which would put "12" before "9".
      sortValue: (row) => held(row)?.rawAmount ?? held(row)?.amount,
      cellHoverText: (row) => (isMortality && !held(row) ? uncountedMortalityHint : undefined),
      isLoading: (row) => this.downloads.downloadStates().get(row.deviceId)?.current?.dataType === dataType,
      icons: [
        {
          matIcon: 'close',
          hoverText: () => `Cancel Download: ${dataType}`,
          // Shown only for motion data that is still pending for this device.
          doHide: (row) =>
            !isMotionData(dataType) || !this.downloads.pending(row.deviceId).some((part) => part.dataType === dataType),
          // Gets the whole row and no data type, unlike the retry below, which is limited to the
          // type of its column.
          onClick: (row) => this.downloads.cancelDownload(row),
        },
        {
          matIcon: 'error_outline',
          color: 'warning',
          hoverText: (row) => state(row)?.warn,
          doHide: (row) => !state(row)?.warn,
        },
        {
          matIcon: 'replay',
          color: 'warn',
          hoverText: () => `Retry Download: ${dataType}`,
          doHide: (row) => !state(row)?.error,
          onClick: ({ deviceId }) => this.downloads.onRetrySingleDownload(deviceId, dataType),
        },
        {
          matIcon: 'check',
          color: 'accent',
          hoverText: (row) => `Last read: ${state(row)?.latestRead}`,
          // Does not depend on the error, so a type with an earlier read and a failed one can show
          // both this icon and the retry.
          doHide: (row) => !state(row)?.latestRead,
        },
      ],
    };
  }

  private deleteData(connection: DeviceConnection): void {
    this.dialogService.open(AreYouSureComponent, {
      data: { text: `This will delete all data for device ${connection.deviceId}. This action cannot be undone.` },
      afterConfirm: () => this.deletion.delete(connection),
    });
  }
}

/*
 * Builds the menu of a device table as an array of action objects whose callbacks receive the
 * connection of the row. Three entries come from `links` and lead to another route, one exports
 * the row's data as JSON, and one resets parameters after a confirmation. Whether an entry is
 * hidden or disabled is worked out from the row and the injected services when its callback runs,
 * so no state of a device is kept here.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { finalize } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { runNow } from '#web/core/requests/run-now';
import { buildParameterExportDocument } from '#web/parameters/display/parameter-export';
import { filterSchedules } from '#web/remote-commands/model/filter-schedules';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { AreYouSureComponent } from '#web/shared/dialogs/are-you-sure/are-you-sure.component';
import { exportMetadata, exportTelemetryJson, telemetryFileName } from '#web/shared/export/json-export';
import type { DatatableRowAction } from '#web/table/config/datatable-config';
import { DataDownloadService } from '../download/data-download.service';
import { isConfigurationDevice } from './connection-facts';
import { DeviceConnectionService } from './device-connection.service';

const collarClassIdentifier = 1;

/**
 * `target` is split off before the rest is spread into an action, and it serves as the route:
 * 'positions' leads to `/positions`.
 */
const links = [
  { matIcon: 'map', label: 'Show on map', target: 'map' },
  { matIcon: 'dataset', label: 'Show data', target: 'positions' },
  { matIcon: 'table_chart', label: 'Show in Collar Table', target: 'collars' },
];

/**
 * A row without a `deviceClass` is hidden too, because `undefined` is not equal to 1.
 */
function hasNoAccessOrNotCollar({ read, deviceClass }: DeviceConnection): boolean {
  return !read || deviceClass?.identifier !== collarClassIdentifier;
}

/** The row menu of the devices table. Create it in an injection context. */
export class DeviceRowActions {
  private readonly router = inject(Router);
  private readonly dialogService = inject(DialogService);
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly downloads = inject(DataDownloadService);

  readonly rowActions: DatatableRowAction<DeviceConnection>[] = [
    ...links.map(({ target, ...look }) => ({
      ...look,
      doHide: hasNoAccessOrNotCollar,
      onClick: ({ deviceId }: DeviceConnection) => this.navigateTo(target, deviceId),
    })),
    {
      matIcon: 'download',
      label: 'Export Telemetry JSON',
      doHide: hasNoAccessOrNotCollar,
      doDisable: (row) => !this.canExportTelemetry(row),
      onClick: (row) => this.exportTelemetryData(row),
    },
    {
      matIcon: 'restart_alt',
      label: 'Reset Parameter to Factory',
      doHide: isConfigurationDevice,
      // The text shown on hover comes from the same call, so an entry disabled by an objection can
      // say why. Missing write access is tested first and takes precedence in both callbacks.
      doDisable: ({ write, deviceId }) => !write || !!this.downloads.objection([deviceId]),
      disabledHoverText: ({ write, deviceId }) =>
        write ? this.downloads.objection([deviceId]) : 'Need at least Device Manager permission',
      onClick: (row) => this.resetParameterToFactory(row),
    },
  ];

  private navigateTo(target: string, deviceId: number): void {
    this.provider.treeSetSelection([deviceId]);
    // The selection travels in the navigation state as well as through the provider.
    void this.router.navigate([`/${target}`], { state: { initialSelection: [deviceId] } });
  }

  private canExportTelemetry({ deviceItem, isLoading }: DeviceConnection): boolean {
    // Both lists must have entries: a missing list and one of length 0 each disable the export,
    // which is built from the two.
    const hasCatalogue = Boolean(this.provider.parameters()?.length && this.provider.parameterCategories()?.length);
    return deviceItem === 'collar' && !isLoading && hasCatalogue;
  }

  /**
   * Missing device data is exported as empty lists. The label falls back with `||`, so an empty
   * class name also gives "Device 11" for device 11.
   */
  private exportTelemetryData({ deviceId, deviceClass, device }: DeviceConnection): void {
    const document = buildParameterExportDocument({
      parameters: this.provider.parameters(),
      categories: this.provider.parameterCategories(),
      parameterDataList: device?.parameterDataList ?? [],
      filteredSchedules: filterSchedules(device?.schedules ?? []),
      virtualFenceConstructionRules: device?.virtualFenceConstructionRules ?? [],
      includeExportedAt: false,
      metadata: exportMetadata({
        deviceLabel: `${deviceClass?.name || 'Device'} ${deviceId}`,
        exportSourceLabel: `Tarvola Desktop ${this.provider.desktopVersion}`,
      }),
    });
    exportTelemetryJson(telemetryFileName(deviceClass?.name, deviceId), document);
  }

  private resetParameterToFactory(connection: DeviceConnection): void {
    this.dialogService.open(AreYouSureComponent, {
      data: { text: 'This will reset all parameters to factory defaults on the device. This action cannot be undone.' },
      // The request is created inside this callback, so cancelling the dialog leaves the device
      // untouched.
      afterConfirm: () => {
        const reset = this.connections.resetParameter(connection);
        // `finalize` runs on completion and on error, so the devices are refreshed even after a
        // failed reset.
        runNow(reset.pipe(finalize(() => this.connections.refreshDevices())));
      },
    });
  }
}

/*
 * Exports the telemetry settings of one collar, on request from the collar table. The path runs
 * from the row, through a fetch if its parameters are missing, to a document that joins the
 * collar's values with the parameter catalogue. The catalogue has to be loaded before, which
 * `canExportTelemetry` tells both to the menu entry and to the export itself.
 */
import { computed, inject, Injectable } from '@angular/core';
import { of, tap } from 'rxjs';
import type { CollarDto } from '#common/records/items/device';
import { runNow } from '#web/core/requests/run-now';
import { AppInfoService } from '#web/core/services/app-info.service';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { buildParameterExportDocument } from '#web/parameters/display/parameter-export';
import { filterSchedules } from '#web/remote-commands/model/filter-schedules';
import { exportMetadata, exportTelemetryJson, telemetryFileName } from '#web/shared/export/json-export';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';

/** Saves a collar's parameter values, schedules and fence rules as a JSON file. */
@Injectable({ providedIn: 'root' })
export class CollarTelemetryExportService {
  private readonly catalogue = inject(DeviceDataService);
  private readonly collars = inject(ItemEntityServices).collar;
  private readonly appInfo = inject(AppInfoService);
  private readonly snackbar = inject(SnackbarService);

  /**
   * Both lists go into the document, so one of them alone is not enough.
   */
  readonly canExportTelemetry = computed(
    () => this.catalogue.parameters().length > 0 && this.catalogue.parameterCategories().length > 0,
  );

  /** The rows of a list may lack the parameter data; such a collar is fetched first. */
  exportTelemetryData(row: CollarDto): void {
    if (!this.canExportTelemetry()) return;
    // Only the parameter list decides. An empty list counts as lacking too, so a collar that
    // really has no parameters is fetched at each export.
    const collar = row.parameterDataList?.length ? of(row) : this.collars.getByKey(row.id);
    runNow(collar.pipe(tap((complete) => this.handleTelemetryExport(complete))));
  }

  private handleTelemetryExport(collar: CollarDto): void {
    // Missing lists become empty ones, so that the test below can read a length from each.
    const telemetry = {
      parameterDataList: collar.parameterDataList ?? [],
      filteredSchedules: filterSchedules(collar.schedules ?? []),
      virtualFenceConstructionRules: collar.virtualFenceConstructionRules ?? [],
    };
    // One filled list is enough: a collar with no parameters and no rules but one schedule is
    // still exported. Schedules count after filtering, so those that `filterSchedules` drops do
    // not prevent the message.
    if (Object.values(telemetry).every((list) => list.length === 0)) {
      this.snackbar.error('No parameter data available for this device');
      return;
    }
    const { isDesktop, desktopVersion, frontendVersion } = this.appInfo;
    const exportSourceLabel = isDesktop ? `Tarvola Desktop ${desktopVersion}` : `Tarvola Web ${frontendVersion}`;
    // This local name hides the browser's global `document` for the rest of the method.
    const document = buildParameterExportDocument({
      ...telemetry,
      parameters: this.catalogue.parameters(),
      categories: this.catalogue.parameterCategories(),
      metadata: exportMetadata({ deviceLabel: `Collar ${collar.id}`, exportSourceLabel }),
      includeExportedAt: false,
    });
    exportTelemetryJson(telemetryFileName('Collar', collar.id), document);
  }
}

/*
 * Shows how the download of one data type from one device stands, and opens the data once it is
 * there. All state comes from the download service, looked up by device id and data type, so the
 * texts follow each progress report by themselves. Viewing takes one of two ways: motion data has
 * a page of its own, while events go to a table by way of the desktop provider.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { MatTooltipModule } from '@angular/material/tooltip';
import { Router } from '@angular/router';
import { noop } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { filterStateKey } from '#web/table/filters/filter-values';
import { DataDownloadService } from '../data-download.service';
import { eventTableTitle } from '../data-kinds';
import { hoursSinceRead } from '../view-window';

/** So that the table does not lose the first records while the user looks at it. */
const viewMarginMilliseconds = 10 * 60_000;

/** How one data type's download stands, with what can be done about it. */
@Component({
  selector: 'desktop-data-download-status',
  imports: [MatButtonModule, MatIconModule, MatProgressSpinnerModule, MatTooltipModule],
  templateUrl: './data-download-status.component.html',
  styleUrl: './data-download-status.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DataDownloadStatusComponent {
  private readonly road = inject(RoadService);
  private readonly router = inject(Router);
  private readonly sessionStorage = inject(SessionStorageService);
  private readonly provider = inject(DesktopFrontendProviderService);
  protected readonly downloads = inject(DataDownloadService);

  readonly deviceConnection = input.required<DeviceConnection>();
  readonly dataType = input.required<DeviceDataType>();

  protected readonly deviceId = computed(() => this.deviceConnection().deviceId);
  protected readonly isMotion = computed(() => isMotionData(this.dataType()));
  /**
   * Undefined as long as the data type is neither waiting, being read nor done.
   */
  protected readonly state = computed(() => this.downloads.getDataState(this.deviceId(), this.dataType()));
  protected readonly percent = computed(() => Math.round(this.state()?.progress ?? 0));

  /**
   * A progress of 40.2 with 12.6 seconds left reads "40% - 13 seconds left". While the rounded
   * percentage is 0 there is no text, and without a finite estimate the seconds are left out.
   */
  protected readonly progressText = computed(() => {
    if (this.percent() === 0) return '';
    const seconds = this.state()?.estimatedTimeLeftInSecs ?? NaN;
    return `${this.percent()}%${Number.isFinite(seconds) ? ` - ${Math.round(seconds)} seconds left` : ''}`;
  });

  /** Nothing where there is no page to show the data. */
  protected readonly viewText = computed(() => {
    // Motion data is decided first, and a data type without a table title passes its empty result
    // on.
    const title = eventTableTitle(this.dataType());
    return this.isMotion() ? 'view in motion tab' : title && `view in ${title} table`;
  });

  protected view(): void {
    if (this.isMotion()) {
      // The filter is stored before the navigation, so that it is in place when the motion page
      // opens.
      this.sessionStorage.set(filterStateKey('motion_data_table'), { 'Device ID': [this.deviceId()] });
      void this.router.navigateByUrl('/motion');
    } else {
      // Our own list is only refreshed when the whole batch has ended.
      this.road.shell.connection.getDevices().subscribe({ next: (devices) => this.viewEvents(devices), error: noop });
    }
  }

  /**
   * Takes the freshly fetched devices, because the duration of the last read is needed to work out
   * the time span. If the device has left, or its entry has no such duration, nothing opens.
   */
  private viewEvents(devices: readonly DeviceConnection[]): void {
    const device = devices.find(({ deviceId }) => deviceId === this.deviceId());
    const entry = device?.availableData?.find(({ type }) => type === this.dataType());
    if (entry?.latestReadDuration === undefined) return;
    // The span reaches back to the last read and ten minutes beyond it.
    this.provider.onViewData(this.deviceId(), entry.type, hoursSinceRead(entry, viewMarginMilliseconds));
  }
}

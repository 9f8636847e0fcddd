/*
 * Shows what one connected device holds of one data kind and starts its download. The inputs
 * select the entries through heldData, and computed signals derive the rest from those entries and
 * from the states that DataDownloadService keeps per device, so the component stores no progress
 * itself. A click goes to the service, and its effect comes back through downloadStates and
 * pending.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { ParameterFormatService } from '#web/parameters/display/parameter-format.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DataDownloadStatusComponent } from '../data-download-status/data-download-status.component';
import { DataDownloadService } from '../data-download.service';
import { type DataKind, heldData, isDownloadable } from '../data-kinds';
import type { DataPart } from '../download-state';

/** One device's data of one kind, with the state of each type's download. */
@Component({
  selector: 'desktop-data-download',
  imports: [CardComponent, DataDownloadStatusComponent, DatePipe, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './data-download.component.html',
  styleUrl: './data-download.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DataDownloadComponent {
  private readonly downloads = inject(DataDownloadService);
  private readonly format = inject(ParameterFormatService);

  readonly type = input.required<DataKind>();
  readonly title = input.required<string>();
  readonly deviceConnection = input.required<DeviceConnection>();

  private readonly deviceId = computed(() => this.deviceConnection().deviceId);
  private readonly state = computed(() => this.downloads.downloadStates().get(this.deviceId()));
  private readonly held = computed(() => heldData(this.type(), this.deviceConnection().availableData));
  /**
   * Narrower than held: a type without an event table still gets a row, but takes no part in the
   * download checks or the last read time.
   */
  private readonly entries = computed(() => this.held().filter(isDownloadable));

  /**
   * A mortality entry with an unknown amount passes heldData, so on its own it proves no data and
   * must not count here.
   */
  protected readonly hasData = computed(() => this.held().some(({ type }) => type !== 'MORTALITY'));
  protected readonly canDownload = computed(() => this.entries().some(({ type }) => type !== 'MORTALITY'));
  /**
   * rowOf gives undefined for an entry that should stay hidden; the empty array makes flatMap drop
   * it.
   */
  protected readonly rows = computed(() => this.held().flatMap((entry) => this.rowOf(entry) ?? []));
  protected readonly isDownloadable = isDownloadable;
  /**
   * The service is asked by device, not by kind, so isOwn keeps a motion download from marking the
   * normal data as busy.
   */
  protected readonly isDownloading = computed(() =>
    this.downloads.pending(this.deviceId()).some((part) => this.isOwn(part)),
  );

  protected readonly lastDownload = computed(() => {
    const { current, done } = this.state() ?? {};
    // While an own part is being read, the finished ones are passed over and the times of the
    // entries count instead.
    const justRead = current && this.isOwn(current) ? undefined : done?.find((part) => this.isOwn(part))?.latestRead;
    // The oldest time wins: types read at 10:00 and 12:00 give 10:00, the moment up to which all
    // of them are covered.
    const times = justRead ? [justRead] : this.entries().map(({ latestRead }) => latestRead);
    // Not a number as soon as one type has never been read.
    return Math.min(...times.map((time) => Date.parse(time ?? ''))) || undefined;
  });

  protected download(): void {
    if (this.isDownloading()) return;
    if (this.type() === 'motionData') {
      this.downloads.onMotionDownload(this.deviceId());
    } else {
      this.downloads.onNormalDownload(this.deviceId());
    }
  }

  private isOwn({ dataType }: DataPart): boolean {
    return this.entries().some(({ type }) => type === dataType);
  }

  private rowOf({ type, amount, unit }: AvailableDataEntry) {
    if (type === 'MORTALITY') {
      const download = this.downloads.getDataState(this.deviceId(), type);
      // The amount comes from the finished read, not from the entry, so the row appears only after
      // a successful one; a read without an amount shows 0.
      return download?.latestRead ? { type, amount: download.amount ?? 0, unit } : undefined;
    }
    if (amount === null || (unit !== 'byte' && unit !== 'bytes')) return { type, amount, unit };
    // Relies on the service returning number and unit with one space between them, as in "1.5 MB".
    const [scaledAmount, scaledUnit] = this.format.getFormattedUnsignedInt(amount, unit).split(' ');
    return { type, amount: scaledAmount, unit: scaledUnit };
  }
}

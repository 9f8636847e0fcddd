/*
 * Offers a firmware update for the connection passed as dialog data, runs it through the shell and
 * reports the outcome as the dialog's result. Starting sets isFirmwareUpdating, which lets
 * progress events through to updatingProgress; the texts are computed from these two signals.
 * Success and failure both end in finish, which clears the flag before closing.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import type { DeviceConnection } from '#common/records/devices/connection';
import { RoadService } from '#web/core/bridge/road.service';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { UtilService } from '#web/core/services/util.service';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { isBluetooth } from '../../page/connection-facts';
import { isFirmwareOfferDeclined, setFirmwareOfferDeclined } from '../firmware-opt-out';
import { changeNotes, versionWithDate } from '../firmware-texts';

/** A device in its bootloader has no firmware to update: it gets one loaded. */
const wordings = {
  update: {
    title: 'New Firmware available for',
    newVersion: 'New version:',
    action: 'Update',
    running: 'Updating',
    starting: 'Starting update...',
  },
  load: {
    title: 'Load Firmware for',
    newVersion: 'Newest firmware version:',
    action: 'Load',
    running: 'Loading',
    starting: 'Starting load...',
  },
};

/** Offers and runs the update of one device. Closes with true when the firmware has been written. */
@Component({
  selector: 'desktop-firmware-update',
  imports: [CardComponent, MatButtonModule, MatCheckboxModule, MatProgressBarModule],
  templateUrl: './firmware-update.component.html',
  styleUrl: './firmware-update.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FirmwareUpdateComponent extends DialogContent<DeviceConnection, true> {
  private readonly road = inject(RoadService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Evaluated once on opening, like the fields below that derive from it; later changes of the
   * connection do not reach an open dialog.
   */
  protected readonly isUpdateAvailable = inject(UtilService).hasNewerFirmware(this.data);
  protected readonly wording = wordings[this.data.isBootloader ? 'load' : 'update'];
  protected readonly deviceName = `${this.data.deviceClass?.name ?? 'Device'} ${this.data.deviceId}`;
  protected readonly title = this.isUpdateAvailable ? `${this.wording.title} ${this.deviceName}` : this.deviceName;
  protected readonly newestVersion = versionWithDate(this.data.newestFirmwareVersion);
  protected readonly formattedText = changeNotes(this.data);
  protected readonly isOfferDeclined = isFirmwareOfferDeclined();
  protected readonly changePopupSettings = setFirmwareOfferDeclined;

  protected readonly isFirmwareUpdating = signal(false);
  protected readonly updatingProgress = signal(0);

  protected readonly currentVersion = computed(() => {
    // 100 percent alone is not enough, as the device may still be installing; the newest version
    // counts as current only after the running flag is cleared.
    const isUpToDate = !this.isUpdateAvailable || (this.updatingProgress() === 100 && !this.isFirmwareUpdating());
    return (isUpToDate && this.newestVersion) || versionWithDate(this.data.firmwareVersion);
  });

  protected readonly status = computed(() => {
    const percent = this.updatingProgress();
    // All data has been sent at this point, but the shell call has not yet completed.
    if (percent === 100) return 'Installing firmware...';
    return percent > 0 ? `${this.wording.running} firmware (${percent}%)...` : this.wording.starting;
  });

  constructor() {
    super();
    this.road
      .on('connectionCall', 'onProgress')
      .pipe(takeUntilDestroyed())
      .subscribe(([{ deviceId }, percent]) => {
        // Events of all devices arrive here, so both the device and the running state are checked.
        // Rounding also matters to the comparisons with exactly 100.
        if (this.isFirmwareUpdating() && deviceId === this.data.deviceId)
          this.updatingProgress.set(Math.round(percent));
      });
    const loss = `${this.deviceName} is still getting its firmware, and would be left without any.`;
    // The signal itself is passed, so the question depends on whether an update is running when
    // the window is to close.
    askBeforeEnding(loss, this.isFirmwareUpdating);
  }

  protected updateFirmware(): void {
    // Keeps Escape and a click on the backdrop from closing the dialog during the update; close()
    // in finish still works.
    this.dialogRef.disableClose = true;
    this.isFirmwareUpdating.set(true);
    // This runs on a click, outside an injection context, so takeUntilDestroyed needs the
    // DestroyRef handed in.
    this.road.shell.connectionCall
      .updateFirmware(this.data)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: () => this.finish(true),
        // Over Bluetooth a device that has taken the whole image stops answering until it is restarted.
        error: () => this.finish(isBluetooth(this.data) && this.updatingProgress() === 100),
      });
  }

  private finish(isDone: boolean): void {
    this.isFirmwareUpdating.set(false);
    // After a failure at 100 percent, over USB for instance, a leftover 100 would make
    // currentVersion name the newest firmware.
    if (!isDone) this.updatingProgress.set(0);
    // The result type knows only true, so a failure closes with undefined and does not count as
    // confirmed.
    this.close(isDone || undefined);
  }
}

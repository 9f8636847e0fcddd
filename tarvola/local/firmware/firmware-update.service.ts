/*
 * Opens the update dialog for a given connection and, once an update over Bluetooth is confirmed,
 * a restart notice after it. The connection is handed on as the dialog's data and also decides
 * about the notice, so nothing is remembered here between calls.
 */
import { inject, Injectable } from '@angular/core';
import type { DeviceConnection } from '#common/records/devices/connection';
import { UtilService } from '#web/core/services/util.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { isBluetooth } from '../page/connection-facts';
import { FirmwareUpdateComponent } from './firmware-update/firmware-update.component';
import { BleFirmwareUpdateRestartDialogComponent } from './restart-dialog/ble-firmware-update-restart-dialog.component';

const restartNoticeDelay = 2000;

/** Opens the firmware dialogs. Each follows its own device, so several may be open at once. */
@Injectable({ providedIn: 'root' })
export class FirmwareUpdateService {
  private readonly dialogService = inject(DialogService);
  private readonly utilService = inject(UtilService);

  isNewUpdateAvailable(connection: DeviceConnection): boolean {
    return this.utilService.hasNewerFirmware(connection);
  }

  updateFirmware(connection: DeviceConnection): void {
    this.dialogService.open(FirmwareUpdateComponent, {
      data: connection,
      config: { width: '35rem' },
      afterConfirm: () => {
        // Other connection types get no notice.
        if (!isBluetooth(connection)) return;
        // The notice waits two seconds after the confirmation. The timer belongs to no component,
        // so it still fires after the update dialog is gone.
        setTimeout(
          () => this.dialogService.open(BleFirmwareUpdateRestartDialogComponent, { data: connection.type }),
          restartNoticeDelay,
        );
      },
    });
  }
}

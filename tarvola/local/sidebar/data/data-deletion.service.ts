/*
 * Guards, confirms and runs the deletion of a device's recorded data. An objection stops the
 * process before the dialog opens; otherwise the user's confirmation sends the request, and the
 * download state is reset once it has succeeded. Which deletions are running is read from the
 * connection service, so nothing is tracked here.
 */
import { inject, Injectable } from '@angular/core';
import { tap } from 'rxjs';
import type { DeviceConnection } from '#common/records/devices/connection';
import { runNow } from '#web/core/requests/run-now';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { DataDownloadService } from '../../download/data-download.service';
import { isBluetooth } from '../../page/connection-facts';
import { DeviceConnectionService } from '../../page/device-connection.service';

const question = 'Permanently delete normal and motion data from this collar? This action cannot be undone.';

/** Erases what a collar has recorded. A deletion outlasts the tab that started it. */
@Injectable({ providedIn: 'root' })
export class DataDeletionService {
  private readonly dialogService = inject(DialogService);
  private readonly connections = inject(DeviceConnectionService);
  private readonly downloads = inject(DataDownloadService);

  isDeleting({ deviceId }: DeviceConnection): boolean {
    return this.connections.deletingDeviceIds().includes(deviceId);
  }

  /** Why the device's data cannot be deleted now. */
  objection(connection: DeviceConnection): string | undefined {
    // Only the first reason that applies is given, so a running deletion hides the others.
    if (this.isDeleting(connection)) return 'Deleting... This may take a minute.';
    if (connection.type === 'UHF') return 'Deleting data with a Remote Stick is currently not supported';
    if (!connection.write) return 'Need at least Device Manager permission';
    // The device's own downloads come first, for the more exact message. After that the download
    // service has the last word, and undefined from it allows the deletion.
    return this.downloads.pending(connection.deviceId).length > 0
      ? 'Cannot delete while download is active'
      : this.downloads.objection([connection.deviceId]);
  }

  deleteCollarData(connection: DeviceConnection): void {
    if (this.objection(connection)) return;
    const bodyText = isBluetooth(connection) ? `${question} Deletion over Bluetooth may take a minute.` : question;
    this.dialogService.open(ConfirmDeleteComponent, {
      data: { title: 'Confirm Data Deletion', bodyText },
      afterConfirm: () => this.delete(connection),
    });
  }

  delete(connection: DeviceConnection): void {
    // Looked up when the request has answered, as the connection may have been listed afresh by
    // then. The one passed in serves when the device is no longer found.
    const next = () => this.downloads.resetDownloadState(this.connections.find(connection.deviceId) ?? connection);
    // A failed request emits no value for tap, so the download state stays as it was.
    runNow(this.connections.deleteData(connection).pipe(tap(next)));
  }
}

/*
 * Hands the connection type it was opened with to its template and adds no logic of its own;
 * FirmwareUpdateService opens it after a confirmed update over Bluetooth.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { ConnectionType } from '#common/records/enumerations/connection';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

@Component({
  selector: 'desktop-ble-firmwareupdate-restart-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './ble-firmware-update-restart-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BleFirmwareUpdateRestartDialogComponent extends DialogContent<ConnectionType> {}

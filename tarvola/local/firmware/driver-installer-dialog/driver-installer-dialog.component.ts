/*
 * Names the missing driver for the dialog's template. The driver type comes in as the dialog's
 * data and is turned into a readable name once, when the dialog is created.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import type { DriverRequestType } from '#common/records/enumerations/connection';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogActionsComponent } from '#web/shared/components/dialog-actions/dialog-actions.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';

/**
 * The Record type makes the compiler demand a name for each new driver type.
 */
const driverNames: Record<DriverRequestType, string> = {
  OrbethCollar: 'Orbeth Collar Driver',
  BluetoothStick: 'Bluetooth Stick Driver',
  RemoteStick: 'Remote Stick Driver',
  ReleaseTransmitterDevice: 'Release Transmitter Driver',
  HandheldTerminalDevice: 'Handheld Terminal Driver',
  Ftdi: 'FTDI Driver',
};

@Component({
  selector: 'desktop-driver-installer-dialog',
  imports: [CardComponent, DialogActionsComponent],
  templateUrl: './driver-installer-dialog.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DriverInstallerDialogComponent extends DialogContent<DriverRequestType, true> {
  /**
   * An unlisted value arriving at runtime is shown as it came.
   */
  protected readonly driverString = driverNames[this.data] ?? this.data;
}

/*
 * Opens a wide dialog with the subsystems of a device and those disabled on it. The cell gathers
 * what the dialog needs from its inputs and turns the device class id into a name; it emits
 * nothing and keeps no state.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { DeviceClassDto } from '#common/records/catalogue/device-type';
import { DialogService } from '#web/shared/dialog/dialog.service';
import {
  type DisabledSubsystemsData,
  DisabledSubsystemsDialogComponent,
} from '#web/shared/dialogs/disabled-subsystems-dialog/disabled-subsystems-dialog.component';

@Component({
  selector: 'table-datatable-disabled-subsystems',
  templateUrl: './datatable-disabled-subsystems.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactModeActivated()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableDisabledSubsystemsComponent {
  readonly subsystems = input<DisabledSubsystemsData['subsystems']>();
  readonly idDevice = input<number>();
  readonly deviceClassId = input<string>();
  readonly disabledSubsystems = input<DisabledSubsystemsData['disabledSubsystems']>();
  readonly deviceClasses = input<readonly Pick<DeviceClassDto, 'id' | 'name'>[]>();
  readonly isCompactModeActivated = input(false);

  private readonly dialogService = inject(DialogService);

  protected view(): void {
    // The inputs are read when the dialog opens. Missing subsystems become an empty list and a
    // missing device id an empty string, while the disabled subsystems may be passed as undefined.
    // The class name is undefined, too, if the classes have not arrived or none has the id.
    this.dialogService.openWide(DisabledSubsystemsDialogComponent, {
      data: {
        subsystems: this.subsystems() ?? [],
        idDevice: this.idDevice() ?? '',
        disabledSubsystems: this.disabledSubsystems(),
        deviceClassName: this.deviceClasses()?.find(({ id }) => id === this.deviceClassId())?.name,
      },
    });
  }
}

/*
 * Opens a wide dialog with the parameters of a device. The cell collects the parameter data and
 * the catalogues that describe it from its inputs, and reads them only when the user asks for the
 * view, so an open dialog holds the values of that moment.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { DeviceClassDto } from '#common/records/catalogue/device-type';
import {
  ParameterDialogComponent,
  type ParameterDialogData,
} from '#web/parameters/view/dialog/parameter-dialog.component';
import { DialogService } from '#web/shared/dialog/dialog.service';

@Component({
  selector: 'table-datatable-parameter',
  templateUrl: './datatable-parameter.component.html',
  styleUrl: '../../shared/cell.scss',
  host: { '[class.compact]': 'isCompactMode()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableParameterComponent {
  readonly parameterDataList = input<ParameterDialogData['parameterDataList']>();
  readonly parameters = input<ParameterDialogData['parameters']>();
  readonly categories = input<ParameterDialogData['categories']>();
  readonly subsystems = input<ParameterDialogData['subsystems']>();
  readonly deviceTypeParameterConfig = input<ParameterDialogData['deviceTypeParameterConfig']>();
  readonly idDevice = input<number>();
  readonly deviceClassId = input<string>();
  readonly deviceClasses = input<readonly Pick<DeviceClassDto, 'id' | 'name'>[]>();
  readonly isCompactMode = input(false);

  private readonly dialogService = inject(DialogService);

  protected view(): void {
    // Only the parameter data falls back to an empty list; the other values may reach the dialog
    // as undefined if they have not arrived. The device name is in fact the name of the device's
    // class, found by its id, and is undefined if no class matches.
    this.dialogService.openWide(ParameterDialogComponent, {
      data: {
        parameterDataList: this.parameterDataList() ?? [],
        parameters: this.parameters(),
        categories: this.categories(),
        subsystems: this.subsystems(),
        deviceTypeParameterConfig: this.deviceTypeParameterConfig(),
        idDevice: this.idDevice(),
        deviceName: this.deviceClasses()?.find(({ id }) => id === this.deviceClassId())?.name,
      },
    });
  }
}

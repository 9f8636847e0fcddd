/*
 * Builds the options and the status summary for choosing the device of a return. Both derive from
 * the inputs, and choose() only emits, so a choice takes effect when the parent passes in a new
 * identification.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import type { DeviceConnection } from '#common/records/devices/connection';

export interface RmaIdentification {
  deviceId?: number;
  state: 'IDENTIFIED' | 'WAITING' | 'NOT_IDENTIFIED';
  /** Read from the return's description. */
  parsedDeviceId?: number;
}

type ConnectedDevice = Partial<Pick<DeviceConnection, 'deviceId' | 'type'>> & { deviceType?: { name?: string } };

/** Says which of the connected devices a return is about. */
@Component({
  selector: 'table-datatable-rma-device-selector',
  imports: [MatSelectModule],
  templateUrl: './datatable-rma-device-selector.component.html',
  styleUrl: './datatable-rma-device-selector.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableRmaDeviceSelectorComponent {
  readonly identification = input<RmaIdentification>();
  readonly isComplete = input<boolean>();
  readonly disabled = input<boolean>();
  readonly connectedDevices = input<readonly ConnectedDevice[]>();
  readonly identifiedConnection = input<ConnectedDevice>();
  readonly disabledDeviceIds = input<readonly number[]>();

  readonly selectDevice = output<number | 'MANUAL' | undefined>();

  /**
   * The select needs a value for "no device"; choose() turns it back into undefined.
   */
  protected readonly value = computed(() => this.identification()?.deviceId ?? 'NOT_IDENTIFIED');

  protected readonly availableDevices = computed(() => {
    const connected = this.connectedDevices() ?? [];
    const identifiedId = this.identification()?.deviceId;
    // An identified device that is no longer connected is put in front, so the select still has an
    // option for its value. Without an identified id, the added entry has no id and is dropped
    // below.
    const isListed = connected.some(({ deviceId }) => deviceId === identifiedId);
    const devices = isListed ? connected : [{ ...this.identifiedConnection(), deviceId: identifiedId }, ...connected];
    return devices.flatMap(({ deviceId, deviceType, type }) => {
      // Missing parts leave no stray dashes: id 12 without a name, on a type containing
      // "BLUETOOTH", reads "12 - BLE".
      const label = [deviceId, deviceType?.name, type?.includes('BLUETOOTH') ? 'BLE' : type]
        .filter(Boolean)
        .join(' - ');
      return deviceId ? { deviceId, label, isDisabled: !!this.disabledDeviceIds()?.includes(deviceId) } : [];
    });
  });

  protected readonly summary = computed(() => {
    const { state, deviceId, parsedDeviceId }: Partial<RmaIdentification> = this.identification() ?? {};
    if (state === 'IDENTIFIED') return { subject: deviceId, tone: 'success' };
    // Waiting without a parsed id falls through to "Not Identified", in the warning tone.
    if (state === 'WAITING' && parsedDeviceId)
      return { subject: parsedDeviceId, tone: 'warning', remark: ' waiting for connection' };
    // An incomplete return that is not identified is a danger, a complete one a warning. With no
    // identification at all, the tone stays undefined.
    const tone = state === 'WAITING' || this.isComplete() ? 'warning' : 'danger';
    return { subject: 'Not Identified', tone: state && tone };
  });

  protected choose(choice: number | 'MANUAL' | 'NOT_IDENTIFIED' | undefined, select: MatSelect): void {
    this.selectDevice.emit(choice === 'NOT_IDENTIFIED' ? undefined : choice);
    if (choice === 'MANUAL') {
      // "MANUAL" is a command, not a device. The select has already taken it as its value, so the
      // current one is put back once the event has been handled.
      setTimeout(() => (select.value = this.value()));
    }
  }
}

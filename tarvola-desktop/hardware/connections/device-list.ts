import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { ConnectionType } from '#common/records/enumerations/connection';
import { Check } from '#desktop/database/checks/check';
import { isSameReference } from '../live-records';
import { BluetoothConnection } from './managers/bluetooth.connection';
import type { LinkManager } from './managers/link-manager';
import { NativeBleConnection } from './managers/native-ble.connection';
import { RFConnection } from './managers/rf.connection';
import { UsbConnection } from './managers/usb.connection';

/** The one list that the pages see. A device that is only heard by radio gives way to its other connections. */
export function listDevices(): DeviceConnection[] {
  const bluetooth = UsbConnection.bluetoothSticks.length > 0 ? BluetoothConnection : NativeBleConnection;
  const others = [...UsbConnection.connections, ...bluetooth.connections];
  const radio = RFConnection.connections.filter(
    (heard) => !heard.isNotLoaded || !others.some((connection) => isSameReference(connection, heard)),
  );
  return [...others, ...radio];
}

/** The live connection that a page means, unless it has gone since the page's last step. */
export function findConnection(reference: DeviceReference): DeviceConnection {
  Check.string(reference?.deviceType?.id);
  Check.id(reference.deviceId);
  const connection = listDevices().find((listed) => isSameReference(listed, reference));
  Check.do(connection, ErrorEnum.DEVICE_LOST);
  return connection;
}

export function managerOf({ type }: DeviceConnection): LinkManager {
  const managers: Partial<Record<ConnectionType, LinkManager>> = {
    USB: UsbConnection,
    BLUETOOTH: BluetoothConnection,
    NATIVE_BLUETOOTH: NativeBleConnection,
    UHF: RFConnection,
  };
  return Check.found(managers[type]);
}

import type { DeviceConnection } from '#common/records/devices/connection';
import admin36976 from './records/admin-36976.json';
import admin36978 from './records/admin-36978.json';
import admin39923 from './records/admin-39923.json';
import customer36976 from './records/customer-36976.json';
import customer36978 from './records/customer-36978.json';
import customer39923 from './records/customer-39923.json';
import nativeBluetooth39743 from './records/native-bluetooth-39743.json';

// Devices for working on the local pages without hardware, each written down as the shell would send it. Import this
// module only on demand: no production page needs it. The casts are there because JSON's texts have no narrower type.

export const mockAdminConnection36976 = admin36976 as DeviceConnection;
export const mockAdminConnection36978 = admin36978 as DeviceConnection;
export const mockAdminConnection39923 = admin39923 as DeviceConnection;

export const mockNativeBleConnection39743 = nativeBluetooth39743 as DeviceConnection;
export const mockNativeBleConnection39743NotLoaded = notLoaded(mockNativeBleConnection39743);
/** The same device but for its number, which also stands in its parameters. */
export const mockNativeBleConnection39744: DeviceConnection = JSON.parse(
  JSON.stringify(nativeBluetooth39743).replaceAll('39743', '39744'),
);
export const mockNativeBleConnection39744NotLoaded = notLoaded(mockNativeBleConnection39744);

export const mockConnection36976 = customer36976 as DeviceConnection;
export const mockConnection36978 = customer36978 as DeviceConnection;
export const mockConnection39923 = customer39923 as DeviceConnection;

/** A device that the computer's own adapter has heard but not read. */
function notLoaded(connection: DeviceConnection): DeviceConnection {
  const { mock, deviceId, type, deviceType, deviceClass, read, write, upload } = connection;
  return structuredClone({ mock, deviceId, type, isNotLoaded: true, deviceType, deviceClass, read, write, upload });
}

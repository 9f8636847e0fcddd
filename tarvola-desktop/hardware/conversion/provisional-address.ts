import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceIdentity } from '../device-identity';

/**
 * The identity under which the own adapter reached each record. On macOS that is a provisional one, which only the
 * driver may see: the record itself, and all that is stored or uploaded for it, keeps the device's real id.
 */
export const adapterIdentities = new WeakMap<DeviceConnection, DeviceIdentity>();

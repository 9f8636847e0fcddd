/*
 * Sorts connected devices into groups with a header and an icon, by collecting their ids under the
 * header text.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ConnectionType } from '#common/records/enumerations/connection';

export interface DeviceGroup {
  header: string;
  icon: string;
  deviceIds: number[];
}

const icons: Record<ConnectionType, string> = {
  BLUETOOTH: 'bluetooth',
  NATIVE_BLUETOOTH: 'bluetooth',
  USB: 'usb',
  UHF: 'wifi_tethering',
  UART: 'cable',
};

/** One group for each pair of device type and link, in order of first appearance. */
export function deviceGroups(connections: readonly DeviceConnection[]): DeviceGroup[] {
  const groups = new Map<string, DeviceGroup>();
  for (const { deviceId, deviceType, type } of connections) {
    // The header is also the key, so two types without a name share "Unknown Device (USB)". An
    // empty customer name falls through to the next one.
    const header = `${deviceType?.customerName || deviceType?.name || 'Unknown Device'} (${type ?? 'UNKNOWN'})`;
    const deviceIds = [...(groups.get(header)?.deviceIds ?? []), deviceId];
    // Replacing an existing key keeps its place in the map, which preserves the order.
    groups.set(header, { header, icon: icons[type] ?? 'device_unknown', deviceIds });
  }
  return [...groups.values()];
}

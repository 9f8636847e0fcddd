import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceConstraintContext } from '#web/remote-commands/model/device-constraint-context';

/** Through a stick or through the computer's own adapter. */
export function isBluetooth({ type }: Pick<DeviceConnection, 'type'>): boolean {
  return type === 'BLUETOOTH' || type === 'NATIVE_BLUETOOTH';
}

/** The device has been read, and is of a kind that the application knows. */
export function isUsable({ isLoading, isUnsupported, isNotLoaded }: DeviceConnection): boolean {
  return !isLoading && !isUnsupported && !isNotLoaded;
}

/** Devices of different types may have the same id. */
export function isSameDevice(first: DeviceConnection, second: DeviceConnection): boolean {
  return first.deviceId === second.deviceId && first.deviceType?.id === second.deviceType?.id;
}

export function isConfigurationDevice({ deviceItem }: DeviceConnection): boolean {
  return deviceItem === 'configurationDevice';
}

export function isHandheldTerminal({ deviceType }: DeviceConnection): boolean {
  return deviceType?.name?.includes('Handheld Terminal') ?? false;
}

export function isReleaseTransmitter({ deviceType }: DeviceConnection): boolean {
  return deviceType?.name?.includes('Release Transmitter') ?? false;
}

export function isTerminal(connection: DeviceConnection): boolean {
  return isHandheldTerminal(connection) || isReleaseTransmitter(connection);
}

export function canMonitor({ read, deviceType }: DeviceConnection): boolean {
  return Boolean(read && deviceType?.name?.toLowerCase().includes('orbeth alder'));
}

/** What the schedule limits of single device models go by. */
export function constraintContext({ device, deviceType }: DeviceConnection): DeviceConstraintContext | undefined {
  return (
    device && {
      deviceTypeCustomerName: device.deviceTypeCustomerName ?? deviceType?.customerName,
      comType: device.comType,
    }
  );
}

export function hasHighActivityCameraTrigger({ firmwareVersion }: DeviceConnection): boolean {
  return !!firmwareVersion?.availableDeviceFeatures?.includes('HIGH_ACTIVITY_CAMERA_TRIGGER');
}

import type { ValueOf } from './value-of';

/** How a connected device is reached: BLUETOOTH and UHF through a USB stick, NATIVE_BLUETOOTH through the own adapter. */
export const ConnectionType = {
  USB: 'USB',
  BLUETOOTH: 'BLUETOOTH',
  UHF: 'UHF',
  UART: 'UART',
  NATIVE_BLUETOOTH: 'NATIVE_BLUETOOTH',
} as const;
export type ConnectionType = ValueOf<typeof ConnectionType>;

/** The kinds of data that a download reads or deletes. */
export const DeviceDataType = {
  MAGNETIC_FIELD: 'MAGNETIC_FIELD',
  ACCELERATION: 'ACCELERATION',
  POSITION: 'POSITION',
  ACTIVITY: 'ACTIVITY',
  PROXIMITY: 'PROXIMITY',
  MORTALITY_IMPLANT: 'MORTALITY_IMPLANT',
  VAGINAL_IMPLANT: 'VAGINAL_IMPLANT',
  SEPARATION: 'SEPARATION',
  DOSIMETER: 'DOSIMETER',
  GLOBALSTAR_CSQ: 'GLOBALSTAR_CSQ',
  IRIDIUM_CSQ: 'IRIDIUM_CSQ',
  GSM_CSQ: 'GSM_CSQ',
  IOT_CSQ: 'IOT_CSQ',
  VAGINAL: 'VAGINAL',
  LOGGER_ACCELERATION: 'LOGGER_ACCELERATION',
  LOGGER_MAGNETIC_FIELD: 'LOGGER_MAGNETIC_FIELD',
  LOGGER_PRESSURE: 'LOGGER_PRESSURE',
  LOGGER_LIGHT: 'LOGGER_LIGHT',
  LOGGER_TEMPERATURE: 'LOGGER_TEMPERATURE',
  DEBUG_LOGS: 'DEBUG_LOGS',
  COLLAR_LOGS: 'COLLAR_LOGS',
  MORTALITY: 'MORTALITY',
} as const;
export type DeviceDataType = ValueOf<typeof DeviceDataType>;

export function isMotionData(dataType: string | null | undefined): dataType is 'ACCELERATION' | 'MAGNETIC_FIELD' {
  return dataType === 'ACCELERATION' || dataType === 'MAGNETIC_FIELD';
}

/** The device drivers that the shell can install on Windows. */
export const DriverRequestType = {
  OrbethCollar: 'OrbethCollar',
  BluetoothStick: 'BluetoothStick',
  RemoteStick: 'RemoteStick',
  ReleaseTransmitterDevice: 'ReleaseTransmitterDevice',
  HandheldTerminalDevice: 'HandheldTerminalDevice',
  Ftdi: 'Ftdi',
} as const;
export type DriverRequestType = ValueOf<typeof DriverRequestType>;

import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { DriverDataType } from '#desktop/hardwareInterop/contract/records';

export const DRIVER_NAMES = new Map<DeviceDataType, DriverDataType>([
  ['ACCELERATION', 'ACC'],
  ['MAGNETIC_FIELD', 'MAG'],
  ['POSITION', 'GPS'],
  ['ACTIVITY', 'Activity'],
  ['PROXIMITY', 'Proximity'],
  ['MORTALITY_IMPLANT', 'MIT'],
  ['SEPARATION', 'Separation'],
  ['VAGINAL_IMPLANT', 'VIT'],
  ['COLLAR_LOGS', 'CollarLog'],
  ['MORTALITY', 'Mortality'],
]);

/** What a terminal has stored of a collar goes by the same names, and collar logs by one more. */
export const TERMINAL_DATA_TYPES = new Map<string, DeviceDataType>([
  ...[...DRIVER_NAMES].map(([type, name]) => [name, type] as const),
  ['CSQ', 'COLLAR_LOGS'],
]);

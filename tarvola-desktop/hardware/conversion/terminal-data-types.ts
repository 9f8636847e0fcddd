/*
 * Looks up the application's data type by a case-sensitive name; `CSQ` and `CollarLog` share
 * `COLLAR_LOGS`, so the map has no unique inverse.
 */
import { DeviceDataType } from '#common/records/enumerations/connection';

export const TERMINAL_DATA_TYPES = new Map<string, DeviceDataType>([
  ['ACC', 'ACCELERATION'],
  ['MAG', 'MAGNETIC_FIELD'],
  ['GPS', 'POSITION'],
  ['Activity', 'ACTIVITY'],
  ['Proximity', 'PROXIMITY'],
  ['MIT', 'MORTALITY_IMPLANT'],
  ['Separation', 'SEPARATION'],
  ['VIT', 'VAGINAL_IMPLANT'],
  ['CSQ', 'COLLAR_LOGS'],
  ['CollarLog', 'COLLAR_LOGS'],
  ['Mortality', 'MORTALITY'],
]);

/*
 * Names the texts by which the device catalogue tells classes, features, access rights, battery
 * alerts and parameter formats apart. The objects hold plain texts and no logic, and the union
 * types derived from them let the compiler reject a misspelt one. A new member in an object widens
 * its type by itself.
 */
import type { ValueOf } from './value-of';

/** The device classes that number their devices in a pool of their own, one for each device kind. */
export const DeviceClassWithOwnIdPool = {
  Collar: 'COLLAR',
  ExternalSensor: 'EXTERNAL_SENSOR',
  Camera: 'CAMERA',
  Kx9Sensor: 'KX9_SENSOR',
  ConfigurationDevice: 'CONFIGURATION_DEVICE',
  DropOff: 'DROP_OFF',
  TrapTransmitter: 'TRAP_TRANSMITTER',
  DataLogger: 'DATA_LOGGER',
} as const;
/**
 * These texts are not those of ItemTarget: a collar is 'COLLAR' here and 'collar' there, a
 * drop-off 'DROP_OFF' here and 'dropOff' there. Comparing the two without a mapping never matches.
 */
export type DeviceClassWithOwnIdPool = ValueOf<typeof DeviceClassWithOwnIdPool>;

export const DeviceFeature = {
  RemoteCommandSetLongParameter: 'REMOTE_COMMAND_SET_LONG_PARAMETER',
  OnlyPositionShortHeaderMessageFormat: 'ONLY_POSITION_SHORT_HEADER_MESSAGE_FORMAT',
  ShortHeaderMessageFormat: 'SHORT_HEADER_MESSAGE_FORMAT',
  LegacyMessageFormat: 'LEGACY_MESSAGE_FORMAT',
  HighActivityCameraTrigger: 'HIGH_ACTIVITY_CAMERA_TRIGGER',
  BrokenSchedulePeriodLength: 'BROKEN_SCHEDULE_PERIOD_LENGTH',
  BrokenUserParameterViaRemoteCommand: 'BROKEN_USER_PARAMETER_VIA_REMOTE_COMMAND',
} as const;
export type DeviceFeature = ValueOf<typeof DeviceFeature>;

/** LOCAL is work at a connected device, REMOTE is by remote command. */
export const UserAccess = {
  None: 'NONE',
  ReadLocal: 'READ_LOCAL',
  ReadRemote: 'READ_REMOTE',
  WriteLocal: 'WRITE_LOCAL',
  WriteRemote: 'WRITE_REMOTE',
} as const;
/**
 * The texts carry no rank. Comparing them with < would be alphabetical and put 'NONE' before
 * 'READ_LOCAL' only by chance, so code that needs "at least this access" has to list the values it
 * accepts.
 */
export type UserAccess = ValueOf<typeof UserAccess>;

export const LowBatteryStatus = {
  Alert: 'ALERT',
  Resolved: 'RESOLVED',
} as const;
export type LowBatteryStatus = ValueOf<typeof LowBatteryStatus>;

/**
 * Each key equals its value, so a text that is one of these values can also serve as the key.
 * Renaming only one side of a member would break that. TIME, DAYTIME, DATE_TIME and TIME_SPAN are
 * separate formats, as are the VERSION ones, which differ only in their digits.
 */
export const ParameterValueType = {
  UNSIGNED_INT: 'UNSIGNED_INT',
  TIME: 'TIME',
  DAYTIME: 'DAYTIME',
  DATE_TIME: 'DATE_TIME',
  RANGE: 'RANGE',
  TIME_SPAN: 'TIME_SPAN',
  MESSAGE_MODE: 'MESSAGE_MODE',
  FLAGS: 'FLAGS',
  ENUMERATION: 'ENUMERATION',
  BAND_FLAGS: 'BAND_FLAGS',
  TIME_ZONE: 'TIME_ZONE',
  SIGNED_INT: 'SIGNED_INT',
  FLOAT: 'FLOAT',
  STRING: 'STRING',
  PHONE: 'PHONE',
  DATE: 'DATE',
  DATE_TIME_AND_UNSIGNED_INT: 'DATE_TIME_AND_UNSIGNED_INT',
  IP_ADDRESS: 'IP_ADDRESS',
  VERSION_1_1_1_1: 'VERSION_1_1_1_1',
  VERSION_2_2: 'VERSION_2_2',
  VERSION_2_1_1: 'VERSION_2_1_1',
  DATE_AND_VERSION_1_1_1: 'DATE_AND_VERSION_1_1_1',
  HEX: 'HEX',
  HEX_DOT: 'HEX_DOT',
  VHF_PATTERN: 'VHF_PATTERN',
  CALIBRATION_BIAS: 'CALIBRATION_BIAS',
  CALIBRATION_MATRIX: 'CALIBRATION_MATRIX',
  LIST_UNSIGNED_INT_4: 'LIST_UNSIGNED_INT_4',
  LIST_UNSIGNED_INT_2: 'LIST_UNSIGNED_INT_2',
  LIST_DATE_TIME_AND_HEX_8: 'LIST_DATE_TIME_AND_HEX_8',
  GLOBALSTAR_ESN: 'GLOBALSTAR_ESN',
} as const;
export type ParameterValueType = ValueOf<typeof ParameterValueType>;

import type { DeviceDataType } from '#common/records/enumerations/connection';

/** How a device names a parameter. */
export type IdentifierPair = [subsystemIdentifier: number, parameterIdentifier: number];

const pair = (first: number, second: number) => (): IdentifierPair => [first, second];

const AMOUNT_PARAMETERS: Partial<Record<DeviceDataType, () => IdentifierPair>> = {
  DEBUG_LOGS: pair(1, 53),
  ACCELERATION: pair(6, 21),
  ACTIVITY: pair(6, 40),
  DOSIMETER: pair(17, 2),
  GLOBALSTAR_CSQ: pair(5, 7),
  GSM_CSQ: pair(12, 6),
  IOT_CSQ: pair(19, 20),
  IRIDIUM_CSQ: pair(7, 3),
  LOGGER_ACCELERATION: pair(15, 5),
  LOGGER_LIGHT: pair(15, 8),
  LOGGER_MAGNETIC_FIELD: pair(15, 6),
  LOGGER_PRESSURE: pair(15, 7),
  LOGGER_TEMPERATURE: pair(15, 9),
  MAGNETIC_FIELD: pair(20, 2),
  MORTALITY_IMPLANT: pair(10, 30),
  POSITION: pair(2, 3),
  PROXIMITY: pair(10, 10),
  SEPARATION: pair(10, 32),
  VAGINAL: pair(13, 4),
  VAGINAL_IMPLANT: pair(10, 31),
};

/** The parameters that the shell reads or writes by their meaning rather than through the catalogue. */
export class IdentifierHardware {
  static readonly firmwareVersion = pair(1, 8);
  static readonly bootloaderVersion = pair(1, 7);
  static readonly pcbType = pair(1, 3);
  static readonly deviceId = pair(1, 4);
  static readonly visibilityFlags = pair(1, 16);
  static readonly cameraId = pair(14, 2);
  static readonly vitId = pair(10, 17);
  static readonly mitId = pair(10, 22);
  static readonly mainVoltage = pair(1, 9);
  static readonly backupVoltage = pair(1, 18);
  static readonly deviceTime = pair(1, 5);
  static readonly deviceState = pair(1, 19);
  static readonly beaconFrequency = pair(4, 1);
  static readonly cameraMode = pair(14, 1);
  static readonly virtualFenceMode = pair(11, 1);
  static readonly proximityMode = pair(10, 5);
  static readonly radioFiring = pair(16, 6);
  static readonly releaseTimeMode = pair(16, 3);
  static readonly absoluteReleaseTime = pair(16, 4);
  static readonly relativeReleaseTime = pair(16, 5);

  // These two are no parameters, but the identifiers of a device class and a device type.
  static readonly rfStick = pair(3, 1);
  static readonly bluetoothStick = pair(3, 2);

  static externalSensorSubsystem(): number {
    return 10;
  }

  static cameraSubsystem(): number {
    return 14;
  }

  /** The parameter that holds how much of that data a device has stored. */
  static dataType(dataType: DeviceDataType): IdentifierPair | undefined {
    return AMOUNT_PARAMETERS[dataType]?.();
  }
}

/*
 * Reads single facts, such as versions, voltages, modes and stored amounts, out of a device's
 * decoded telemetry and gathers them into one connection record. Most readers name a pair of
 * subsystem and identifier and share one lookup, which prefers the user's value; the stored
 * amounts use the factory's alone. Values arrive as text and are converted here. A missing fact
 * becomes undefined, except for the few without which the device cannot be identified, and these
 * throw. What a terminal has stored of a collar is converted apart from this, from the driver's
 * own list.
 */
import { ErrorEnum } from '#common/error.enum';
import type { PcbIdentity } from '#common/records/catalogue/device-type';
import type { Version } from '#common/records/catalogue/firmware';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { DeviceDataType } from '#common/records/enumerations/connection';
import { IdentifierHardware, type IdentifierPair } from '#desktop/device-facts/identifier.hardware';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { StoredCollar } from '#desktop/hardwareInterop/contract/records';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import { type DecodedTelemetry } from './convert.hardware';
import { TERMINAL_DATA_TYPES } from './data-type-names';

type Telemetry = readonly DecodedTelemetry[];

/**
 * A device in its boot loader fills only the id, the boot loader version and the PCB type, so code
 * that reads the other fields has to expect undefined.
 */
export interface ConnectionParameter extends Pick<
  DeviceConnection,
  | 'deviceId'
  | 'mainVoltage'
  | 'backupVoltage'
  | 'deviceTime'
  | 'deviceState'
  | 'isCameraModeOn'
  | 'isVirtualFenceModeOn'
  | 'isProximityModeOn'
> {
  _bootloaderVersion: Version;
  _pcbType: PcbIdentity;
  _firmwareVersion?: Version;
  _availableData?: AvailableDataEntry[];
  visibilityFlags?: string;
  cameraId?: string;
}

const SECTOR_SIZE = 512;
/**
 * Typed to hold undefined so that `has` accepts a parameter without a unit, which is simply not
 * found.
 */
const SECTOR_UNITS = new Set<string | undefined>(['sector', 'sectors', 'page', 'pages']);
/**
 * The position is the number that the device reports: 0 is inactive and 1 is active.
 */
const DEVICE_STATES = ['Inactive', 'Active'] as const;

/**
 * Builds a reader with three answers: "0" is off, a listed value is on, and anything else is
 * undefined, so an unknown mode is not shown as off. A fence mode of "3" gives true, while "5" is
 * logged and gives undefined. A missing or empty value is not logged.
 */
function modeRule(name: string, ...onValues: string[]) {
  return (value?: string): boolean | undefined => {
    if (!value) return undefined;
    if (value === '0' || onValues.includes(value)) return value !== '0';
    LogUtil.do(`Unexpected ${name}: ${value}`);
    return undefined;
  };
}

/**
 * Only undefined fails, so an id of 0 would pass. It throws a string with the same prefix as other
 * driver failures, not an Error.
 */
function required<Value>(value: Value | undefined, what: string): Value {
  if (value === undefined) throw `${ErrorEnum.HARDWARE_INTEROP}: The device reports no ${what}.`;
  return value;
}

/**
 * The unit and amount are rounded for display, so the exact count is kept beside them: 1,500,000
 * bytes show as 2 MB with a `rawAmount` of 1,500,000.
 */
const byteAmount = (bytes: number) => ({ ...ParseHardware.byteUnit(bytes), rawAmount: bytes });
const sectorBytes = (sectors: number) => Math.round(sectors * SECTOR_SIZE);

/** Reads from a device's decoded telemetry what its connection record shows. */
export class ParseHardware {
  static readonly cameraMode = modeRule('cameraMode', '1');
  static readonly virtualFenceMode = modeRule('virtualFenceMode', '1', '2', '3', '4');
  static readonly proximityMode = modeRule('proximityMode', '1', '129');

  static connectionParameter(telemetry: Telemetry, isBootloader: boolean): ConnectionParameter {
    const identity = {
      deviceId: required(ParseHardware.deviceId(telemetry), 'id'),
      _bootloaderVersion: required(ParseHardware.bootloaderVersion(telemetry), 'bootloader version'),
      _pcbType: required(ParseHardware.pcbType(telemetry), 'PCB type'),
    };
    // Has to stand before the firmware version is required, because a boot loader may report none
    // and would fail there.
    if (isBootloader) return identity;
    return {
      ...identity,
      mainVoltage: ParseHardware.mainVoltage(telemetry),
      backupVoltage: ParseHardware.backupVoltage(telemetry),
      deviceTime: ParseHardware.deviceTime(telemetry),
      deviceState: ParseHardware.deviceState(telemetry),
      _firmwareVersion: required(ParseHardware.firmwareVersion(telemetry), 'firmware version'),
      _availableData: ParseHardware.availableData(telemetry),
      visibilityFlags: ParseHardware.visibilityFlags(telemetry),
      cameraId: ParseHardware.cameraId(telemetry),
      isCameraModeOn: ParseHardware.isCameraModeOn(telemetry),
      isVirtualFenceModeOn: ParseHardware.isVirtualFenceModeOn(telemetry),
      isProximityModeOn: ParseHardware.isProximityModeOn(telemetry),
    };
  }

  static deviceId(telemetry: Telemetry): number | undefined {
    return ParseHardware.findNumber(telemetry, IdentifierHardware.deviceId());
  }

  static bootloaderVersion(telemetry: Telemetry): Version | undefined {
    return ParseHardware.version(ParseHardware.findParameterData(telemetry, IdentifierHardware.bootloaderVersion()));
  }

  static firmwareVersion(telemetry: Telemetry): Version | undefined {
    return ParseHardware.version(ParseHardware.findParameterData(telemetry, IdentifierHardware.firmwareVersion()));
  }

  static pcbType(telemetry: Telemetry): PcbIdentity | undefined {
    const text = ParseHardware.findParameterData(telemetry, IdentifierHardware.pcbType());
    if (text === undefined) return undefined;
    const [deviceClassIdentifier, deviceTypeIdentifier, major, minor] = text.split('.').map(Number);
    return { deviceClassIdentifier, deviceTypeIdentifier, major, minor };
  }

  static mainVoltage(telemetry: Telemetry): number | undefined {
    return ParseHardware.findNumber(telemetry, IdentifierHardware.mainVoltage());
  }

  static backupVoltage(telemetry: Telemetry): number | undefined {
    return ParseHardware.findNumber(telemetry, IdentifierHardware.backupVoltage());
  }

  static deviceTime(telemetry: Telemetry): string | undefined {
    const seconds = ParseHardware.findNumber(telemetry, IdentifierHardware.deviceTime());
    // A clock that reads 0 counts as having no time, just like a missing value.
    return seconds ? TimeUtil.stringFrom2000Seconds(seconds) : undefined;
  }

  static deviceState(telemetry: Telemetry): DeviceConnection['deviceState'] {
    // A device that reports no state counts as active, by the fallback to 1. The `??` matters: a
    // reported 0 has to stay 0 and read as inactive. Any number beyond 1 gives undefined.
    return DEVICE_STATES[ParseHardware.findNumber(telemetry, IdentifierHardware.deviceState()) ?? 1];
  }

  static visibilityFlags(telemetry: Telemetry): string | undefined {
    return ParseHardware.findParameterData(telemetry, IdentifierHardware.visibilityFlags());
  }

  static cameraId(telemetry: Telemetry): string | undefined {
    return ParseHardware.findParameterData(telemetry, IdentifierHardware.cameraId());
  }

  static isCameraModeOn(telemetry: Telemetry): boolean | undefined {
    return ParseHardware.cameraMode(ParseHardware.findParameterData(telemetry, IdentifierHardware.cameraMode()));
  }

  static isVirtualFenceModeOn(telemetry: Telemetry): boolean | undefined {
    const mode = ParseHardware.findParameterData(telemetry, IdentifierHardware.virtualFenceMode());
    return ParseHardware.virtualFenceMode(mode);
  }

  static isProximityModeOn(telemetry: Telemetry): boolean | undefined {
    return ParseHardware.proximityMode(ParseHardware.findParameterData(telemetry, IdentifierHardware.proximityMode()));
  }

  /** The device counts each kind of log apart, but they are downloaded as one; their sum comes last. */
  static availableData(telemetry: Telemetry): AvailableDataEntry[] {
    const entries: AvailableDataEntry[] = [];
    let collarLogs = 0;
    // The order of the enumeration, not that of the telemetry, decides the order of the entries.
    // Types without identifiers, or which the device does not report, are left out.
    for (const type of Object.values(DeviceDataType)) {
      const identifiers = IdentifierHardware.dataType(type);
      // Without the third argument the lookup finds factory entries alone, so a user entry under
      // the same numbers cannot be taken for an amount.
      const entry = identifiers && ParseHardware.findTelemetry(telemetry, identifiers);
      if (!entry) continue;
      const parameter = entry.parameter.toDto();
      const { unit } = parameter;
      // An entry without data, such as an invalid one, counts as 0 and is still listed.
      const count = Number(entry.data ?? 0);
      const amount = SECTOR_UNITS.has(unit) ? sectorBytes(count) : count;
      // Adds the bytes before they are rounded for display: 512 and 1024 make 1536, which reads as
      // 2 kB.
      if (UtilHardware.isCollarLogData(type)) collarLogs += amount;
      const isBytes = unit === 'byte' || SECTOR_UNITS.has(unit);
      // Amounts in bytes or sectors get a display unit and a raw amount; others, such as 40 fixes,
      // keep their own unit and have no raw amount.
      entries.push({ parameter, type, ...(isBytes ? byteAmount(amount) : { unit, amount }) });
    }
    // The sum belongs to no single catalogue row, so it carries no parameter. With nothing logged
    // there is no such entry.
    if (collarLogs) entries.push({ type: 'COLLAR_LOGS', ...ParseHardware.byteUnit(collarLogs) });
    return entries;
  }

  static terminalAvailableData(storedData: StoredCollar['storedData']): AvailableDataEntry[] {
    // An empty list drops the names that are not known. Values are taken as sectors, so 3 becomes
    // 1536 bytes and shows as 2 kB; mortality data takes its entry from UtilHardware and ignores
    // the value.
    return (storedData ?? []).flatMap(({ type: driverName, value }) => {
      const type = TERMINAL_DATA_TYPES.get(driverName);
      if (!type) return [];
      return type === 'MORTALITY' ? UtilHardware.mortalityDeviceData() : { type, ...byteAmount(sectorBytes(value)) };
    });
  }

  static byteUnit(bytes: number): { unit: string; amount: number } {
    // The limits themselves belong to the smaller unit: 1000 stays "1000 byte" and 1,000,000 reads
    // "1000 kB". Units are decimal although a sector has 512 bytes, so 1024 bytes are 1 kB.
    if (bytes > 1_000_000) return { unit: 'MB', amount: Math.round(bytes / 1_000_000) };
    if (bytes > 1000) return { unit: 'kB', amount: Math.round(bytes / 1000) };
    return { unit: 'byte', amount: bytes };
  }

  /**
   * A missing flag counts as factory data. If several entries match, the first one wins.
   */
  static findTelemetry(telemetry: Telemetry, [subsystem, identifier]: IdentifierPair, isUserSide = false) {
    return telemetry.find(
      ({ parameter, isUserData = false }) =>
        isUserData === isUserSide &&
        parameter.identifier === identifier &&
        parameter.subsystem.identifier === subsystem,
    );
  }

  /** The user's value, or else the factory's. */
  static findParameterData(telemetry: Telemetry, identifiers: IdentifierPair): string | undefined {
    const valueOf = (isUserSide: boolean) => ParseHardware.findTelemetry(telemetry, identifiers, isUserSide)?.data;
    // Falls back only where the user's value is missing, so a user's "0" or empty text still wins
    // over the factory's value.
    return valueOf(true) ?? valueOf(false);
  }

  static findNumber(telemetry: Telemetry, identifiers: IdentifierPair): number | undefined {
    const text = ParseHardware.findParameterData(telemetry, identifiers);
    // An empty text gives undefined, since Number would turn it into 0. The text "0" is not empty
    // and stays a real 0.
    return text ? Number(text) : undefined;
  }

  /** Of a text such as "8462,2.10.3", which begins with the day of the build. */
  static version(text?: string): Version | undefined {
    // Takes the part after the first comma, so "8462,2.10.3" gives 2, 10 and 3. A text without a
    // comma has no version and gives undefined.
    const numbers = text?.split(',').at(1);
    if (numbers === undefined) return undefined;
    const [major, minor, release] = numbers.split('.').map(Number);
    return { major, minor, release };
  }
}

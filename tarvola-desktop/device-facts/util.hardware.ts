/*
 * Answers small questions about devices from plain records, mostly as static predicates, filters
 * and number conversions that keep no state of their own. Device models are recognised by
 * fragments of their names or by class and type identifiers. Parameter filters join reported
 * telemetry with a map of configurations and the list of visible subsystems, while the data
 * helpers read the amounts that a connection lists. Apart from the clock and the administrator
 * flag, the answers depend on the arguments alone. `toFactorySubsystem` is the exception that
 * changes its argument.
 */
import { ErrorEnum } from '#common/error.enum';
import type { Maybe } from '#common/maybe';
import type { DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { Version } from '#common/records/catalogue/firmware';
import type { ParameterConfigDto, ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { type DeviceDataType, isMotionData } from '#common/records/enumerations/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import type { TelemetryEntry, TelemetryParameter } from './telemetry-entry';

type Named = Maybe<{ name?: string; customerName?: string }>;
type Identified = Maybe<{ deviceClassIdentifier?: number; deviceTypeIdentifier?: number }>;
type DataHolder = Maybe<Pick<DeviceConnection, 'availableData'>>;
/**
 * Keyed by parameter id, the same id that a telemetry entry carries in `parameter.id`.
 */
type ConfigMap<Config> = ReadonlyMap<string, Config>;
type Access = Pick<ParameterConfigDto, 'userAccess'>;

/** The driver's names of the products that this application does not serve. */
export const UNSUPPORTED_PRODUCT_TYPES: readonly string[] = [
  'Handheld_Terminal_2013_Bootloader',
  'Release_Transmitter_Controller',
  'Handheld_Terminal_Controller',
  'Programming_Adapter',
];

const STICK_CLASS = 3;
/**
 * Compared with the major number of the board: 6 and below mean Birch, 7 and above Larch.
 */
const FIRST_LARCH_PCB = 7;
const VISIBILITY_BITS = 32;
/** The driver numbers a user subsystem this much higher than the factory's. */
const USER_SUBSYSTEM_OFFSET = 128;
/**
 * The element type admits missing values so that `includes` accepts an unknown data type and
 * simply answers false.
 */
const CSQ_TYPES: readonly Maybe<DeviceDataType>[] = ['GLOBALSTAR_CSQ', 'GSM_CSQ', 'IOT_CSQ', 'IRIDIUM_CSQ'];
/** A clock that was reset counts from 2000; no device has recorded anything between these two times. */
const IMPLAUSIBLE_TIMES = { from: Date.UTC(2003, 0), until: Date.UTC(2012, 0) };

/**
 * The match is case-sensitive and finds the text anywhere in the name, so a longer product name
 * that contains it matches too.
 */
const nameHas = (deviceType: Named, text: string) => deviceType?.name?.includes(text) ?? false;

/** Tells what kind of device, parameter, data, version or time the device layer holds. Missing input is never an error. */
export class UtilHardware {
  static isRfStick(device: Identified): boolean {
    return device?.deviceClassIdentifier === STICK_CLASS && device.deviceTypeIdentifier === 1;
  }

  static isBluetoothStick(device: Identified): boolean {
    return device?.deviceClassIdentifier === STICK_CLASS && device.deviceTypeIdentifier === 2;
  }

  static isOrbethAlder(deviceType: Named): boolean {
    return nameHas(deviceType, 'Orbeth Alder');
  }

  static isDuvrin(deviceType: Named): boolean {
    return nameHas(deviceType, 'Duvrin');
  }

  static isHandheldTerminal(deviceType: Named): boolean {
    return nameHas(deviceType, 'Handheld Terminal');
  }

  static isReleaseTransmitter(deviceType: Named): boolean {
    return nameHas(deviceType, 'Release Transmitter');
  }

  static isTerminal(deviceType: Named): boolean {
    return UtilHardware.isHandheldTerminal(deviceType) || UtilHardware.isReleaseTransmitter(deviceType);
  }

  static isFernway(deviceType: Named): boolean {
    // Either name is enough, and case is ignored here, unlike in `nameHas`.
    return [deviceType?.name, deviceType?.customerName].some((name) => name?.toLowerCase().includes('fernway'));
  }

  /** A device has both motion sensors or neither. */
  static hasSensor(_sensor: string, deviceType: Named): boolean {
    return UtilHardware.hasSensors(deviceType);
  }

  static hasSensors(deviceType: Named): boolean {
    return UtilHardware.isOrbethAlder(deviceType);
  }

  /** These two models report the same identifiers; only the board tells them apart. */
  static findLarchOrBirch<Type extends Named>(deviceTypes: Maybe<readonly Type[]>, pcbMajor: number): Type | undefined {
    const [birch, larch] = ['Birch', 'Larch'].map((model) => deviceTypes?.find((type) => nameHas(type, model)));
    // With a third candidate, or with one of the two missing, the board number alone proves
    // nothing, so the caller gets no type rather than a guess.
    if (deviceTypes?.length !== 2 || !birch || !larch) {
      return undefined;
    }
    return pcbMajor < FIRST_LARCH_PCB ? birch : larch;
  }

  static findCameraTypeId(
    cameraTypes: Maybe<readonly Pick<DeviceTypeDto, 'id' | 'minCameraId' | 'maxCameraId'>[]>,
    deviceId: number,
  ): string | undefined {
    // Both bounds are inclusive and a missing one is open: with a minimum of 100 and no maximum,
    // 100 and 5000 match but 99 does not. The first match wins, so the order of the list matters
    // where ranges overlap, and a type without bounds takes any id that reaches it.
    return cameraTypes?.find(
      ({ minCameraId, maxCameraId }) => (minCameraId ?? -Infinity) <= deviceId && deviceId <= (maxCameraId ?? Infinity),
    )?.id;
  }

  static isUnsupportedDevice(productType: Maybe<string>): boolean {
    return UNSUPPORTED_PRODUCT_TYPES.includes(productType ?? '');
  }

  static unsupportedConnection(productType: string): DeviceConnection {
    const deviceType = {
      id: productType,
      name: productType,
      customerName: productType,
      identifier: 0,
      deviceClass: { identifier: 0 },
    };
    return {
      deviceId: 0,
      device: { id: 0, deviceTypeId: productType, deviceTypeCustomerName: productType, name: '' },
      deviceType,
      deviceClass: { identifier: 0 },
      read: false,
      write: false,
      upload: false,
      time: TimeUtil.nowString(),
      type: 'USB',
      deviceItem: null,
      isBootloader: false,
      isUnsupported: true,
    };
  }

  static isSubsystemVisible(identifier: number, visibilityFlags: Maybe<number | string>): boolean {
    // A shift uses only the low five bits of its count, so without the range check identifier 32
    // would read bit 0. `>>>` also turns missing or unreadable flags into 0, which hides every
    // subsystem. With flags 5, binary 101, identifiers 0 and 2 are visible.
    return identifier >= 0 && identifier < VISIBILITY_BITS && ((Number(visibilityFlags) >>> identifier) & 1) === 1;
  }

  static toUserSubsystemVisibility(visibilityFlags: Maybe<number | string>): boolean[] | undefined {
    // Flags that are 0, missing or not numeric give undefined instead of 32 times false, so
    // callers must handle that case separately.
    return Number(visibilityFlags)
      ? Array.from({ length: VISIBILITY_BITS }, (_, bit) => UtilHardware.isSubsystemVisible(bit, visibilityFlags))
      : undefined;
  }

  static filterVisibleParameter<Entry extends TelemetryEntry>(
    telemetry: Maybe<readonly Entry[]>,
    visibleSubsystemIds: readonly string[],
    configMap: ConfigMap<Access>,
  ): Entry[] {
    return (telemetry ?? []).filter(({ parameter }) => {
      // A parameter without a configuration has no access and is left out, just like one marked
      // `NONE`.
      const access = configMap.get(parameter.id)?.userAccess;
      return access && access !== 'NONE' && isInSubsystems(parameter, visibleSubsystemIds) && !parameter.obsolete;
    });
  }

  /** The configurations of the reported parameters that the user may write. */
  static filterWriteableParameter(
    telemetry: Maybe<readonly TelemetryEntry[]>,
    visibleSubsystemIds: readonly string[],
    configMap: ConfigMap<Access & { toDto(): ParameterConfigDto }>,
  ): ParameterConfigDto[] {
    return (telemetry ?? []).flatMap(({ parameter, isUserData }) => {
      const config = configMap.get(parameter.id);
      const hasWriteAccess = config?.userAccess === 'WRITE_REMOTE' || config?.userAccess === 'WRITE_LOCAL';
      // An administrator skips the tests of user data, access and subsystem, but the next line
      // still demands a configuration and a writable parameter that is not obsolete.
      const isAllowed = Lib.isAdmin || (isUserData && hasWriteAccess && isInSubsystems(parameter, visibleSubsystemIds));
      return config && isAllowed && parameter.write && !parameter.obsolete ? [config.toDto()] : [];
    });
  }

  static telemetryToDataList(telemetry: Maybe<readonly TelemetryEntry[]>): ParameterDataEntry[] {
    return (telemetry ?? []).map(({ parameter, data, isUserData }) => ({
      parameterId: parameter.id,
      data,
      isUserData,
    }));
  }

  /** A boot loader answers with the factory values of the basic subsystem and nothing else. */
  static isBootloader({ factory, user }: { factory?: readonly { subsystem: number }[]; user?: readonly unknown[] }) {
    // `every` is true for an empty list, so the length test is needed to keep a device that
    // answered nothing from passing as a boot loader.
    return !user?.length && !!factory?.length && factory.every(({ subsystem }) => subsystem === 1);
  }

  /** Renumbers a user entry of the driver in place. */
  static toFactorySubsystem(entry: { subsystem: number }): void {
    // The check comes before the change, so a refused entry keeps its number. Since 130 becomes 2,
    // converting the same entry twice throws the second time.
    if (entry.subsystem < USER_SUBSYSTEM_OFFSET) {
      throw ErrorEnum.UNKNOWN_USERSUBSYSTEM;
    }
    entry.subsystem -= USER_SUBSYSTEM_OFFSET;
  }

  static toUserSubsystem(factoryIdentifier: number): number {
    // 128 itself is still accepted and becomes 256; 5 becomes 133.
    if (factoryIdentifier > USER_SUBSYSTEM_OFFSET) {
      throw ErrorEnum.UNKNOWN_FACTORYSUBSYSTEM;
    }
    return factoryIdentifier + USER_SUBSYSTEM_OFFSET;
  }

  static isBeaconFrequency(parameter: Maybe<Pick<TelemetryParameter, 'identifier' | 'subsystem'>>): boolean {
    // Needs the joined subsystem: without it the answer is false, even for the right parameter.
    return parameter?.identifier === 1 && parameter.subsystem?.identifier === 4;
  }

  static readonly isMotionData = isMotionData;

  static isCsqData(dataType: Maybe<DeviceDataType>): boolean {
    return CSQ_TYPES.includes(dataType);
  }

  static isCollarLogData(dataType: Maybe<DeviceDataType>): boolean {
    return dataType === 'DEBUG_LOGS' || UtilHardware.isCsqData(dataType);
  }

  static hasData(connection: DataHolder, dataType: DeviceDataType): boolean {
    // An amount of 0, NaN or nothing counts as no data, so an entry from `mortalityDeviceData`
    // never makes this true.
    return connection?.availableData?.some(({ type, amount }) => type === dataType && amount) ?? false;
  }

  static dataAmount(connection: DataHolder, dataType: DeviceDataType): number | undefined {
    // Only the first entry of the type is read. Its raw amount takes precedence even when it is 0,
    // because `??` passes over just null and undefined.
    const entry = connection?.availableData?.find(({ type }) => type === dataType);
    return entry?.rawAmount ?? entry?.amount ?? undefined;
  }

  /** The entries that hold any data: the motion recordings, or all the others. */
  static filterMotionData(availableData: Maybe<readonly AvailableDataEntry[]>, doMotion: boolean) {
    return (availableData ?? []).filter(({ type, amount }) => amount && UtilHardware.isMotionData(type) === doMotion);
  }

  /** Devices do not count their mortality events. */
  static mortalityDeviceData(): AvailableDataEntry {
    return { unit: 'events', amount: NaN, type: 'MORTALITY' };
  }

  /** Sorts the newest version first. */
  static versionSortNumber(is: Version, than: Version): number {
    // Each `||` moves on to the next part only when the difference is 0 or NaN. For 1.10.0 against
    // 1.9.5 the majors cancel and 9 - 10 gives -1, which places 1.10.0 first.
    return Math.sign(than.major - is.major || than.minor - is.minor || than.release - is.release || 0);
  }

  static isNewerVersion(is: Maybe<Version>, than: Maybe<Version>): boolean {
    // A negative sort result means that the first version comes earlier, hence is newer. Equal
    // versions give 0 and are not newer.
    return !!is && !!than && UtilHardware.versionSortNumber(is, than) < 0;
  }

  /** The number of rules in the driver's answer; 0 or nothing means that it holds no schedule. */
  static isValidSchedule(response: Maybe<Partial<ScheduleDto>>): number | undefined {
    if (!response?.scheduleType) {
      return undefined;
    }
    // Camera schedules keep their rules in a list of their own; counting the other one would
    // misjudge them.
    return (response.scheduleType === 'CAMERA' ? response.cameraScheduleRules : response.rules)?.length;
  }

  /**
   * Times are in milliseconds. The default limit is worked out anew on each call and lets a
   * device's clock run up to five minutes ahead.
   */
  static isValidAcquisitionTime(time: Maybe<number>, maxTime = TimeUtil.now() + TimeUtil.minutes(5)): boolean {
    return (
      !!time &&
      time > Date.UTC(2000, 0) &&
      time <= maxTime &&
      (time < IMPLAUSIBLE_TIMES.from || time >= IMPLAUSIBLE_TIMES.until)
    );
  }
}

/**
 * A parameter whose subsystem is unknown belongs to none, so the visibility filter drops it.
 */
function isInSubsystems({ subsystemId }: TelemetryParameter, subsystemIds: readonly string[]): boolean {
  return subsystemId !== undefined && subsystemIds.includes(subsystemId);
}

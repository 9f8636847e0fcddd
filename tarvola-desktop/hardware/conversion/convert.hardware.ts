/*
 * Turns what the hardware driver returns into the application's own records, texts and states. A
 * driver call goes through Operation, which ties it to the user's cancel; its data then passes to
 * the caller's pipe, while a failure is logged and thrown as a plain string. Telemetry takes a
 * separate path: each item is matched with its catalogue row and its value parsed, with factory
 * and user items kept apart by a flag. The remaining methods are small conversions that keep no
 * state, though two of them change their input in place.
 */
import { ErrorEnum } from '#common/error.enum';
import { ParameterService } from '#common/parameters/parameter.service';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ConnectionType, DeviceDataType } from '#common/records/enumerations/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { ParameterEntity } from '#desktop/database/entities/parameters/parameter.entity';
import { DeviceHelp } from '#desktop/database/help/device.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import type { TelemetryEntry } from '#desktop/device-facts/telemetry-entry';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { type DriverError, ErrorKind } from '#desktop/hardwareInterop/contract/driver-result';
import type {
  CommType,
  DeviceReference,
  DeviceTelemetry,
  HardwareDevice,
  Progress,
  TelemetryItem,
} from '#desktop/hardwareInterop/contract/records';
import { CatchUtil } from '#desktop/support/catch.util';
import { isFailureOfKind } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import type { DeviceIdentity } from '../device-identity';
import type { CallHandle, DriverCall, Pipe, StatusHandler } from '../driver-call';
import { QueryHardware } from '../query.hardware';
import { TERMINAL_DATA_TYPES } from './data-type-names';
import { Operation } from './operation';

export type RfCallState = 'connecting' | 'connected' | 'retry' | 'continuing' | 'continued';

/** A reported value with its row of the catalogue. */
export type DecodedTelemetry = TelemetryEntry<ParameterEntity>;

/**
 * As a Record over CommType this has to name each kind of link, so a new one fails to compile
 * until it is mapped here.
 */
const CONNECTION_TYPES: Record<CommType, ConnectionType> = {
  BLE: 'BLUETOOTH',
  UHF: 'UHF',
  USB: 'USB',
  FTDI: 'USB',
  nBLE: 'NATIVE_BLUETOOTH',
};

/** The first fragment that a driver message holds decides. */
const KNOWN_FAILURES = [
  ['not present on any Bluetooth stick', ErrorEnum.BLE_DEVICE_MISSING],
  ['FTDI device not found', ErrorEnum.STICK_MISSING],
  ['already in use', ErrorEnum.ALREADY_IN_USE],
  ['Bootloader missing', ErrorEnum.BOOTLOADER_MISSING],
  ['Unexpected Data length', ErrorEnum.DEVICE_LOST],
] as const;

/** The device was not reached, or not to the end. */
const LINK_FAILURES: readonly (ErrorKind | undefined)[] = [
  ErrorKind.ControlDeviceMissing,
  ErrorKind.ConnectError,
  ErrorKind.DeviceLost,
  ErrorKind.NoDevice,
  ErrorKind.DeviceInUse,
];

/**
 * The type is checked first because a failure may come without a message, as the empty object that
 * replaces a missing error does.
 */
const mentions = ({ message }: DriverError, fragment: string) =>
  typeof message === 'string' && message.includes(fragment);

function logFailure(error: DriverError): void {
  const { kind, name, message, stack } = error;
  // Reading a schedule slot that holds nothing ends as a failure too, and would otherwise fill the
  // log with entries about a normal state.
  const isEmptyScheduleSlot = kind === ErrorKind.EmptyData && mentions(error, 'schedule');
  if (isEmptyScheduleSlot) return;
  LogUtil.local('interop', `kind: ${kind}, name: ${name}, message: ${message}${stack ? `, stack: ${stack}` : ''}`);
}

/** Leaves out what the catalogue does not know or the codec cannot read. */
async function decodeAll(items: readonly TelemetryItem[]): Promise<DecodedTelemetry[]> {
  const entries: DecodedTelemetry[] = [];
  // One item after the other, so the entries keep the order of the items; an item that fails is
  // skipped and does not end the loop.
  for (const item of items) {
    const entry = await ConvertHardware.telemetryData(item).catch(CatchUtil.ignore());
    if (entry) entries.push(entry);
  }
  return entries;
}

function toFailure(error: DriverError): string {
  // Joined by `||` and not `??`, so that an empty text also falls through: a message of "" with no
  // name ends as "Unknown Error". The text for the user goes before the technical one, so "Too
  // many rules" is shown and "E17" is not.
  const text = error.userMessage || error.message || error.name || 'Unknown Error';
  return ConvertHardware.error(error) ?? `${ErrorEnum.HARDWARE_INTEROP}: ${text}`;
}

/** The last stage of a device operation: runs the driver call and turns its results into the application's. */
export class ConvertHardware {
  /**
   * Rejects with a string, not an Error, so callers compare texts. What the pipe itself throws
   * passes through unchanged and is not logged here.
   */
  static async result<Data, Result>(call: DriverCall<Data>, pipe: Pipe<Data, Result>): Promise<Result> {
    const result = await Operation.call(call);
    if (!result.failed) return pipe(result.data);
    const error = result.error ?? {};
    logFailure(error);
    throw toFailure(error);
  }

  /**
   * Like `result`, for what a device may lack: to the pipe, a refusal or something unreadable is an empty answer. A lost
   * link fails, because it does not say what the device holds.
   */
  static async resultIfAny<Data, Result>(
    call: DriverCall<Data>,
    pipe: Pipe<Data | undefined, Result>,
  ): Promise<Result> {
    const result = await Operation.call(call);
    if (!result.failed) return pipe(result.data);
    const error = result.error ?? {};
    logFailure(error);
    // The second test also catches failures known by their message alone, and a cancel, which must
    // not pass for an empty answer. For example, a refusal of another kind with the message "E17"
    // goes on to the pipe as undefined.
    if (LINK_FAILURES.includes(error.kind) || ConvertHardware.error(error)) throw toFailure(error);
    return pipe(undefined);
  }

  static call<Data, Result>(
    call: DriverCall<Data>,
    pipe: Pipe<Data, Result>,
    onStatus?: StatusHandler,
  ): CallHandle<Result> {
    // Subscribed before the call starts, so that the first status is not missed.
    call.subscribeDeviceStatus(({ deviceID, status }) => {
      LogUtil.do(`Device ${deviceID} ${status}.`);
      onStatus?.(status);
    });
    const operation = new Operation();
    // Run inside the operation, so that driver calls which the pipe makes through `result` or
    // `resultIfAny` end with the same cancel.
    const result = operation.run(() => ConvertHardware.result(call, pipe));
    return { result, cancel: ConvertHardware.cancel(operation, result) };
  }

  /**
   * The returned function asks for the end and then waits until the result has settled, whichever
   * way, so the caller can start something new afterwards. The failure itself is left to whoever
   * holds `result`.
   */
  static cancel(call: Pick<DriverCall, 'cancel'>, result: Promise<unknown>): () => Promise<void> {
    return async () => {
      CatchUtil.try(() => call.cancel(), CatchUtil.log('cancel'));
      await result.catch(CatchUtil.ignore());
    };
  }

  /** Whether a driver call has ended so, and not what comes before or after it. */
  static isFailure(failure: unknown): boolean {
    // Compares with the finished texts that `toFailure` throws, not with driver messages, so a
    // failure text added there has to be recognised here as well.
    const isKnown = failure === ErrorEnum.CANCEL || KNOWN_FAILURES.some(([, text]) => text === failure);
    return isKnown || isFailureOfKind(failure, ErrorEnum.HARDWARE_INTEROP);
  }

  /** The application's own text for a driver failure, where it has one. */
  static error(error: DriverError): ErrorEnum | undefined {
    // Judged before the texts, since a cancelled call may carry a message that fits one of them.
    if (error.kind === ErrorKind.Canceled) return ErrorEnum.CANCEL;
    const known = KNOWN_FAILURES.find(([fragment]) => mentions(error, fragment))?.[1];
    // The kind decides only when no fragment fits: a DeviceLost whose message holds "already in
    // use" reads as in use.
    return known ?? (error.kind === ErrorKind.DeviceLost ? ErrorEnum.DEVICE_LOST : undefined);
  }

  /**
   * The category is a pair, first the class and then the type. A reference that names no link
   * counts as USB.
   */
  static device({ deviceContext: { deviceID, category, commType } }: DeviceReference): DeviceIdentity {
    return {
      id: deviceID,
      deviceClassIdentifier: category[0],
      deviceTypeIdentifier: category[1],
      connectionType: ConvertHardware.connectionType(commType ?? 'USB'),
    };
  }

  static devices(devices: readonly DeviceReference[]): DeviceIdentity[] {
    // Handed over without its class, which works because `device` names ConvertHardware and does
    // not use `this`.
    return devices.map(ConvertHardware.device);
  }

  static bleDevice({ productID, vendorID, commType }: HardwareDevice): DeviceIdentity {
    // Here the vendor's number takes the place of the device type, under the fixed class 1.
    return ConvertHardware.device({ deviceContext: { deviceID: productID, category: [1, vendorID], commType } });
  }

  static unsupportedDevices(devices: readonly HardwareDevice[]): DeviceConnection[] {
    return devices
      .map(({ productType }) => productType ?? '')
      .filter(UtilHardware.isUnsupportedDevice)
      .map(UtilHardware.unsupportedConnection);
  }

  static connectionType(commType: CommType): ConnectionType {
    return CONNECTION_TYPES[commType];
  }

  static terminalDataType(driverName: string): DeviceDataType | undefined {
    return TERMINAL_DATA_TYPES.get(driverName);
  }

  /** Factory entries first. The user items are renumbered in place. */
  static async telemetry(items: Partial<DeviceTelemetry>) {
    const isBootloader = UtilHardware.isBootloader(items);
    const userItems = items.user ?? [];
    // Has to come before the decoding, because the catalogue row is looked up by the item's
    // numbers.
    userItems.forEach(UtilHardware.toFactorySubsystem);
    const factory = await decodeAll(items.factory ?? []);
    const user = await decodeAll(userItems);
    // After the renumbering a user entry has the same subsystem as its factory twin, so this flag
    // is what tells the two apart.
    const telemetry: DecodedTelemetry[] = [...factory, ...user.map((entry) => ({ ...entry, isUserData: true }))];
    return { telemetry, isBootloader };
  }

  static async telemetryData(item: TelemetryItem): Promise<DecodedTelemetry> {
    const parameter = await QueryHardware.getParameterByTelemetry(item);
    // An invalid item keeps its parameter but gets no data, so the device is known to have the
    // value although it cannot be shown.
    return item.isInvalid ? { parameter } : { parameter, data: ParameterService.parse(parameter.toDto(), item.value) };
  }

  static progress({ start, current, end }: Progress): number {
    // Nothing to load counts as done, and this also avoids a division by zero. Otherwise a range
    // from 10 to 20 at 15 gives 50, and at 25 it logs a warning and gives 100.
    if (start === end) return 100;
    if (current > end) LogUtil.do(`WARNING progress > 100%! start: ${start}, current: ${current}, end: ${end}`);
    return (100 * (Math.min(current, end) - start)) / (end - start);
  }

  /** `percent` counts the blocks stored by earlier downloads as done; `relativePercent` is this download's alone. */
  static motionProgress(progress: Progress, startBlock = 0, blockAmount = 0) {
    const relativePercent = ConvertHardware.progress(progress);
    const blocks = startBlock + blockAmount;
    const percent =
      blocks === 0 || relativePercent >= 100
        ? relativePercent
        : Math.min(100, (100 * startBlock + relativePercent * blockAmount) / blocks);
    return { percent, relativePercent };
  }

  /**
   * The caller has to pass in the last state each time, as nothing is remembered here.
   * "MagnetRequired" means a first contact or a lost link depending on it, and a status not listed
   * leaves it as it was.
   */
  static rfStatus(status: string, previous?: RfCallState): RfCallState | undefined {
    switch (status) {
      case 'Connected':
        return previous === 'continuing' ? 'continued' : 'connected';
      case 'MagnetReapply':
        return 'retry';
      case 'MagnetRequired':
        return previous === 'connected' ? 'continuing' : 'connecting';
      default:
        return previous;
    }
  }

  static loadingConnection({ id, connectionType }: DeviceIdentity): DeviceConnection {
    return { deviceId: id, type: connectionType, isLoading: true };
  }

  static async notLoadedConnection(device: DeviceIdentity): Promise<DeviceConnection> {
    const connection: DeviceConnection = { deviceId: device.id, type: device.connectionType, isNotLoaded: true };
    const types = await SelectQuery.deviceTypes(device.deviceClassIdentifier, device.deviceTypeIdentifier).catch(
      CatchUtil.ignore(),
    );
    const deviceType = types?.at(0);
    if (deviceType) {
      connection.deviceType = await deviceType.toDto();
      connection.deviceClass = deviceType.deviceClass.toDto();
    }
    // Without a known type, only an administrator goes on to the access data; others get the bare
    // record with id and link.
    if (!deviceType && !Lib.isAdmin) return connection;
    const access = await QueryHardware.connectionAccess(DeviceHelp.fromIdPool(deviceType?.idPool), device.id);
    return { ...connection, ...access };
  }

  /** Marks the times of all rules as UTC, in place. */
  static scheduleDates<Schedules extends readonly ScheduleDto[] | undefined>(schedules: Schedules): Schedules {
    // Schedules or rule lists that are missing count as empty, and undefined is handed back as it
    // came.
    for (const { rules, cameraScheduleRules } of schedules ?? []) {
      for (const rule of [...(rules ?? []), ...(cameraScheduleRules ?? [])]) {
        rule.startTime = ConvertHardware.toIsoString(rule.startTime);
        rule.endTime = ConvertHardware.toIsoString(rule.endTime);
      }
    }
    return schedules;
  }

  static toIsoString(dateString: string): string {
    // The length tells the forms apart: "2024-05-01T10:00:00" has 19 characters and gets a Z, and
    // "2024-05-01" has 10 and becomes midnight UTC. A text that already ends in Z has 20 and stays
    // as it is, so a second pass changes nothing.
    if (dateString?.length === 19 && dateString.includes('T')) return `${dateString}Z`;
    if (dateString?.length === 10 && dateString.includes('-')) return `${dateString}T00:00:00Z`;
    return dateString;
  }
}

/*
 * Takes the device requests of the pages, checks rights and input, and hands them to the manager
 * of the link that the device hangs on. A request names its device by reference; the blocker
 * helpers turn this into a session with the live connection and its manager and keep a second
 * request off the same device. Checks run inside that session and before the manager is called, so
 * a refused request sends nothing. The static fields tie the links to the login: `set` must come
 * before `start`, and `unset` ends what is open and makes the next `start` begin anew.
 */
import { ErrorEnum } from '#common/error.enum';
import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection, DeviceReference } from '#common/records/devices/connection';
import type { ActiveDownload, LiveMotionSample } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { Check } from '#desktop/database/checks/check';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { DriverLogger } from '#desktop/hardwareInterop/host/settings';
import type { WindowSource } from '#desktop/hardwareInterop/transports/bluetooth/bridge-window';
import { CatchUtil } from '#desktop/support/catch.util';
import type { ConnectionConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { InterfaceHardware } from '../interface/interface.hardware';
import { QueryHardware } from '../query.hardware';
import { ServiceHardware } from '../service.hardware';
import { blocker, blockerAction, blockerCall, lockManager, requestsSettled, type Session } from './blocker';
import { listDevices } from './device-list';
import { BluetoothConnection } from './managers/bluetooth.connection';
import { NativeBleConnection } from './managers/native-ble.connection';
import { RFConnection } from './managers/rf.connection';
import { UsbConnection } from './managers/usb.connection';
import { OpenCalls } from './open-calls';
import { checkParameterValues, checkRight, checkWriteableCollar, isEmptySchedule } from './requests/device-checks';
import { referenceTo, startDownload } from './requests/download';
import { flashFirmware, installFirmware } from './requests/firmware';
import { reloadDatabaseDevice, reloadSyncedDevice } from './requests/refresh';

/** The entry of the device layer: starts and stops the links with the login, and serves the pages' device requests. */
export class ConnectionService {
  /**
   * Unset until `set` has run; a start before that does nothing.
   */
  private static config?: ConnectionConfig;
  /**
   * Kept as a promise, so that `set` can return at once and the first step of a start waits for
   * the drivers.
   */
  private static loading?: Promise<void>;
  private static startPromise?: Promise<void>;
  /**
   * A counter and not a flag, because a new login may begin while an old start is still running. A
   * start that began at 0 sees 1 after a logout and skips its remaining steps, while the next
   * start takes 1 as its own number and runs through.
   */
  private static logouts = 0;

  /** Once per process. The drivers load in the background. */
  static set(config: ConnectionConfig, getBleWindow?: WindowSource, logger?: DriverLogger): void {
    ConnectionService.config = config;
    OpenCalls.cancelAll();
    ConnectionService.loading = ServiceHardware.set(config, getBleWindow, logger);
  }

  /** Starts the links once per login; later callers share the outcome. */
  static start(): Promise<void> {
    // The promise is stored before anything is awaited, so two calls in the same tick get the same
    // one. It stays stored after a failure too; `unset` is what clears it.
    return (ConnectionService.startPromise ??= ConnectionService._start().catch(
      CatchUtil.log('Connection.start', true),
    ));
  }

  /** A request that has reached its device is still stored. */
  static async unset(): Promise<void> {
    // Everything up to the `await` runs within the call itself, so a caller that does not wait
    // still finds the calls cancelled and a new start possible. The wait at the end is for
    // requests that are already busy with their device.
    OpenCalls.cancelAll();
    for (const manager of [UsbConnection, BluetoothConnection, RFConnection, NativeBleConnection]) manager.unset();
    ConnectionService.startPromise = undefined;
    ConnectionService.logouts++;
    await requestsSettled();
  }

  static async reloadSync(): Promise<void> {
    // `listDevices` builds a new array, so the loop keeps its own list even if a reload changes
    // those of the managers.
    for (const connection of listDevices()) await reloadSyncedDevice(connection);
  }

  static async reloadDatabaseDevices(): Promise<void> {
    for (const connection of listDevices()) await reloadDatabaseDevice(connection);
  }

  /** Builds the lists of all links but the radio anew. */
  static async reloadDevices(): Promise<DeviceConnection[]> {
    // Collects the releases one by one. If the second lock is refused, the first is already in
    // here and is given back by the `finally`.
    const releases: (() => void)[] = [];
    try {
      // All three locks are taken before the first list is touched, so no list is rebuilt while
      // another of these links is still busy with a request.
      for (const manager of [UsbConnection, BluetoothConnection, NativeBleConnection]) {
        releases.push(lockManager(manager));
      }
      await UsbConnection.set();
      await BluetoothConnection.reload();
      await NativeBleConnection.reload();
      // The list is put together before the `finally` frees the locks, so it shows the state right
      // after the rebuild.
      return listDevices();
    } finally {
      releases.forEach((free) => free());
    }
  }

  static getDevices(): DeviceConnection[] {
    return listDevices();
  }

  static getActiveDownloads(): ActiveDownload[] {
    return OpenCalls.downloads();
  }

  /**
   * The sticks hang on USB, hence the manager asked here. The same array decides which Bluetooth
   * link the pages see: with at least one stick it is `BluetoothConnection`, with none
   * `NativeBleConnection`.
   */
  static getBluetoothSticks(): number {
    return UsbConnection.bluetoothSticks.length;
  }

  static getRFSticks(): number {
    return UsbConnection.rfSticks.length;
  }

  @CatchUtil.success
  static async connectRfDevice(): Promise<SuccessResult> {
    await RFConnection.connectDevice();
    return { success: true };
  }

  static reloadDevice(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, ({ manager, connection }) => manager.reloadDevice(connection));
  }

  static loadDevice(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, ({ manager, connection }) => {
      // The right is checked before the state, so a user who is no administrator gets
      // "unauthorized" for a collar on a cable, whether it is loaded or not.
      Check.authorized(Lib.isAdmin || connection.type === 'UHF');
      // `loadDevice` is optional on a manager, and a device that is loaded already has nothing
      // left to load.
      Check.do(manager.loadDevice && connection.isNotLoaded, ErrorEnum.INVALID_INPUT);
      return manager.loadDevice(connection);
    });
  }

  static writeParameter(device: DeviceReference, values: ParameterDataEntry[]): Promise<SuccessResult> {
    // Uses `blocker` and not `blockerAction`: a failure reaches the caller as a rejection, and the
    // success result has to be built here.
    return blocker(device, async ({ manager, connection }) => {
      checkRight(connection, 'write');
      // Taken from the live connection and not from the request. Without a list the set is empty,
      // so no parameter counts as writeable.
      const writeable = new Set(connection.writeableParameters?.map(({ parameterId }) => parameterId));
      await checkParameterValues(values, (parameterId) => writeable.has(parameterId));
      await manager.writeParameter(connection, values);
      return { success: true };
    });
  }

  static resetParameter(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, ({ manager, connection }) => {
      checkRight(connection, 'write');
      return manager.resetParameter(connection);
    });
  }

  static writeSchedule(device: DeviceReference, schedule: ScheduleDto): Promise<SuccessResult> {
    return blockerAction(device, async (session) => {
      // No rules means a reset. It branches off before the checks below because `resetSchedule`
      // makes its own, and a type that cannot be reset is refused there.
      if (isEmptySchedule(schedule)) return resetSchedule(session, schedule.scheduleType);
      checkWriteableCollar(session.connection);
      await Check.schedule.write(schedule, session.connection);
      return session.manager.writeSchedule(session.connection, schedule);
    });
  }

  static resetSchedule(device: DeviceReference, scheduleType: ScheduleType): Promise<SuccessResult> {
    return blockerAction(device, (session) => resetSchedule(session, scheduleType));
  }

  static writeVirtualFence(device: DeviceReference, rules: VirtualFenceConstructionRuleDto[]): Promise<SuccessResult> {
    return blockerAction(device, ({ manager, connection }) => {
      checkWriteableCollar(connection);
      // An empty list resets the fence. A missing one does not: `undefined === 0` is false, so it
      // goes on to the check of the rules and cannot erase a fence by accident.
      if (rules?.length === 0) return manager.resetVirtualFence(connection);
      Check.virtualFence.write(rules);
      return manager.writeVirtualFence(connection, rules);
    });
  }

  static resetVirtualFence(device: DeviceReference): Promise<SuccessResult> {
    // Goes through the write, so both ways to remove a fence share one lock and one check of
    // rights.
    return ConnectionService.writeVirtualFence(device, []);
  }

  /** Erases the events and the motion recordings alike. */
  static deleteData(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, ({ manager, connection }) => {
      checkRight(connection, 'write');
      return manager.deleteData(connection);
    });
  }

  @CatchUtil.success
  static async startNativeBleScan(): Promise<SuccessResult> {
    await NativeBleConnection.startScan();
    return { success: true };
  }

  @CatchUtil.success
  static async stopNativeBleScan(): Promise<SuccessResult> {
    await NativeBleConnection.stopScan();
    return { success: true };
  }

  static isNativeBleAvailable() {
    return NativeBleConnection.getAvailability();
  }

  static isNativeBleOn() {
    return NativeBleConnection.getOn();
  }

  static onNativeBleAvailabilityChange(on: (isAvailable: boolean) => void) {
    return NativeBleConnection.setOnAvailabilityHandle(on);
  }

  static onNativeBleTurned(on: (isOn: boolean) => void) {
    return NativeBleConnection.setOnTurnedHandle(on);
  }

  static readData(device: DeviceReference, dataType: DeviceDataType, forceUpload?: boolean) {
    return blockerCall(
      device,
      (session, cancelled) => startDownload(session, cancelled, dataType, forceUpload),
      dataType,
    );
  }

  static updateFirmware(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, (session) => {
      Check.authorized(Boolean(session.connection.write));
      const version = Check.found(session.connection.newestFirmwareVersion);
      // Compared with `true`, so a version whose release is not stated is kept from customers just
      // like one that is held back.
      Check.authorized(Lib.isAdmin || version.releaseForCustomer === true);
      return installFirmware(session, version);
    });
  }

  /** Only the administration tool may choose a version. */
  static setFirmware(device: DeviceReference, version?: FirmwareVersionDto): Promise<SuccessResult> {
    return blockerAction(device, (session) => {
      Check.authorized(Lib.isAdmin && Boolean(session.connection.write));
      // The version is optional in the signature, but a missing one ends here before anything is
      // installed.
      return installFirmware(session, Check.found(version));
    });
  }

  /** Goes one version back, so that developers can try the update again. */
  static downgradeFirmwareDev(device: DeviceReference): Promise<SuccessResult> {
    return blockerAction(device, async (session) => {
      const { manager, connection } = session;
      Check.authorized(Lib.appType !== 'prod' && Boolean(connection.write));
      const firmwareClassId = Check.found(connection.firmwareVersion?.firmwareClassId);
      await flashFirmware(session, Check.found(await QueryHardware.findSecondNewestFirmwareVersion(firmwareClassId)));
      // The older version is already on the device at this point, so a failed reading must not
      // turn the result into a failure.
      await manager.reloadDevice(connection).catch(CatchUtil.ignore());
    });
  }

  /** Sends live samples to the pages until it is cancelled. */
  static motionMonitor(device: DeviceReference, dataType: MotionDataType): Promise<LiveMotionSample[]> {
    return blockerCall(device, async ({ manager, connection }) => {
      // Live samples are offered over the cable alone; a device on another link is refused before
      // its rights or sensors are looked at.
      Check.do(manager === UsbConnection, ErrorEnum.INVALID_INPUT);
      checkRight(connection, 'read');
      Check.do(UtilHardware.hasSensor(dataType, connection.deviceType), ErrorEnum.NOT_FOUND);
      // Each sample goes to the pages as it arrives, together with its device and data type. The
      // promise resolves with the samples once the monitor is cancelled.
      return UsbConnection.motionMonitor(connection, dataType, (sample) =>
        Lib.provider.send('connectionCall', 'onMotionData', sample, referenceTo(connection), dataType),
      );
    });
  }

  @LogUtil.on
  static cancel(device: DeviceReference, noThrow?: boolean): void {
    // With nothing open for the device this throws "not found", unless the caller passes
    // `noThrow`.
    OpenCalls.cancel(device, noThrow);
  }

  private static async _start(): Promise<void> {
    // Reads the logout count once at the beginning; the loop below compares against this number.
    const { config, loading, logouts } = ConnectionService;
    if (!config) return;
    // Functions and not promises, so that no step begins before its turn. The drivers must be
    // loaded and the old handles reset before a link is set up.
    const steps = [
      () => loading,
      () => InterfaceHardware.resetHardwareHandles(),
      () => UsbConnection.set(),
      () => BluetoothConnection.set(config.bluetooth),
      () => NativeBleConnection.set(config.nativeBluetooth),
      () => RFConnection.set(config.rf),
    ];
    for (const step of steps) {
      // Asked again before each step. A step that is running when the logout comes is finished,
      // but no further link is opened for a user who has left.
      if (ConnectionService.logouts === logouts) await step();
    }
  }
}

/**
 * Works on a session that the caller already holds. Calling the public `resetSchedule` from within
 * `writeSchedule` would ask for the same lock again and be refused.
 */
function resetSchedule({ manager, connection }: Session, scheduleType: ScheduleType): Promise<unknown> {
  checkWriteableCollar(connection);
  Check.schedule.reset(scheduleType);
  return manager.resetSchedule(connection, scheduleType);
}

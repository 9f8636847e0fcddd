import type { DeviceConnection } from '#common/records/devices/connection';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { DeviceIdentity } from '../../device-identity';
import { DeviceOrder } from '../../device-order';
import type { CallHandle, DownloadProgressHandler, FlashProgressHandler, Subscription } from '../../driver-call';
import { ServiceHardware } from '../../service.hardware';
import { notify } from './abstract.connection';
import { BluetoothConnection } from './bluetooth.connection';
import { DirectConnection } from './direct.connection';
import type { FirmwareImage } from './link-manager';
import { NativeBleConnection } from './native-ble.connection';
import { RFConnection } from './rf.connection';
import { Sticks } from './sticks';

const nextReadPauseMs = 1000;

const logListFailure = (failure: unknown) => CatchUtil.log('UsbConnection.handleConnect')(failure);
const orNone = <Entry>(list: () => Promise<Entry[]>): Promise<Entry[]> => Promise.try(list).catch(() => []);

/** The devices on USB and serial cables, and the sticks, whose managers it starts and stops. */
export class UsbConnection extends DirectConnection {
  static readonly managerName = 'UsbConnection';
  static override connections: DeviceConnection[] = [];
  static override isBlocked = false;
  protected static override stops = 0;

  static blockedIds: string[] = [];

  private static subscription?: Subscription;

  static get bluetoothSticks(): readonly number[] {
    return Sticks.bluetooth;
  }

  static get rfSticks(): readonly number[] {
    return Sticks.rf;
  }

  /** Lists what is plugged in without telling the pages, which ask for the list when they open. */
  static async set(): Promise<void> {
    this.unset();
    const wasStopped = this.watchStop();
    // Reading takes a while, and what is plugged or pulled meanwhile is reported only once.
    let missed: DeviceIdentity[] | undefined;
    let onList = (list: DeviceIdentity[]): unknown => (missed = list);
    this.subscription = ServiceHardware.onUsbConnect((list) => onList(list));

    const { bluetoothSticks, rFSticks, devices } = this.sortHardware(await orNone(ServiceHardware.connectedUsb));
    const unsupported = await orNone(ServiceHardware.connectedUnsupported);
    if (wasStopped()) return;
    Sticks.bluetooth = bluetoothSticks;
    Sticks.rf = rFSticks;
    for (const device of devices) {
      const connection = await ServiceHardware.read.device(device).catch(CatchUtil.ignore());
      if (wasStopped()) return;
      if (connection) this.connections.push(connection);
    }
    for (const connection of unsupported) {
      if (!this.isIn(connection)) this.connections.push(connection);
    }
    onList = (list) => this.handleConnect(list).catch(logListFailure);
    if (missed) onList(missed);
  }

  static override unset(): void {
    super.unset();
    this.subscription?.unsubscribe();
    this.subscription = undefined;
    this.blockedIds = [];
    Sticks.bluetooth = [];
    Sticks.rf = [];
  }

  static toUsbId({ type, deviceId, deviceType }: DeviceConnection): string | undefined {
    return type === 'USB' ? `${deviceId}${deviceType?.id}` : undefined;
  }

  static sortHardware(list: readonly DeviceIdentity[]) {
    return {
      bluetoothSticks: list.filter(UtilHardware.isBluetoothStick).map(({ id }) => id),
      rFSticks: list.filter(UtilHardware.isRfStick).map(({ id }) => id),
      devices: list.filter((device) => !UtilHardware.isBluetoothStick(device) && !UtilHardware.isRfStick(device)),
    };
  }

  static async handleConnect(list: readonly DeviceIdentity[]): Promise<void> {
    const wasStopped = this.watchStop();
    const { bluetoothSticks, rFSticks, devices } = this.sortHardware(list);
    const unsupported = await orNone(ServiceHardware.connectedUnsupported);
    if (wasStopped()) return;
    this.handleStickConnect('Bluetooth', bluetoothSticks).catch(logListFailure);
    this.handleStickConnect('RF', rFSticks).catch(logListFailure);
    // Reading may outlast the next list, whose unsupported devices these must not overwrite.
    this.handleUnsupportedConnect(unsupported);
    await this.handleDeviceConnect(devices);
  }

  static async handleStickConnect(kind: 'Bluetooth' | 'RF', sticks: number[]): Promise<void> {
    const [field, manager] =
      kind === 'RF' ? (['rf', RFConnection] as const) : (['bluetooth', BluetoothConnection] as const);
    const before = Sticks[field].length;
    Sticks[field] = sticks;
    if (kind === 'Bluetooth') BluetoothConnection.updateBlocked();

    if (sticks.length < before) {
      if (sticks.length === 0) manager.onStickDisconnect();
      notify(`on${kind}StickDisconnect`, sticks.length);
    } else if (sticks.length > before) {
      if (before === 0) await manager.onStickConnect();
      // The stick may have been pulled again while its devices were read.
      if (Sticks[field].length === 0) return;
      if (kind === 'Bluetooth') NativeBleConnection.onBluetoothStickConnect();
      notify(`on${kind}StickConnect`, Sticks[field].length);
    }
  }

  static handleDeviceConnect(devices: readonly DeviceIdentity[]): Promise<void> {
    for (const connection of this.connections) {
      if (!connection.isUnsupported && this.isOut(connection, devices)) this.disconnectDevice(connection);
    }
    return this.forEachDevice(devices, async (device) => {
      if (this.isIn(device)) return;
      const connection = await this.readNew(device).catch((failure: unknown) => {
        LogUtil.error(`Failed to read device ${device.id}. ${CatchUtil.errorMessage(failure)}`);
        notify('onDeviceLoading');
        throw failure;
      });
      if (connection) this.announce('onDeviceConnect', connection);
    });
  }

  static handleUnsupportedConnect(records: readonly DeviceConnection[]): void {
    for (const record of records) {
      if (!this.isIn(record)) this.announce('onDeviceConnect', record);
    }
    for (const connection of this.connections) {
      if (connection.isUnsupported && this.isOut(connection, records)) this.disconnectDevice(connection);
    }
  }

  protected static override async settleDoubt(connection: DeviceConnection): Promise<void> {
    await super.settleDoubt(connection);
    if (DeviceOrder.isDoubted(connection)) void this.settleLater(connection);
  }

  /** Nothing polls a cable, so a device that could not be read is tried again here, between its other operations. */
  private static async settleLater(connection: DeviceConnection): Promise<void> {
    do await TimeUtil.wait(nextReadPauseMs);
    while (this.isBlocked || this.blockedIds.some((key) => key === this.toUsbId(connection)));
    if (this.connections.includes(connection)) await this.settleDoubt(connection);
  }

  /** A device may be unplugged while what it has told is still on its way to the cloud. */
  protected static override watchDeparture(connection: DeviceConnection): () => boolean {
    const wasStopped = this.watchStop();
    const wasListed = this.connections.includes(connection);
    return () => wasStopped() || (wasListed && !this.connections.includes(connection));
  }

  static override async updateFirmware(
    connection: DeviceConnection,
    image: FirmwareImage,
    onProgress: FlashProgressHandler,
  ): Promise<CallHandle<unknown>> {
    const { result, cancel } = await super.updateFirmware(connection, image, onProgress);
    return { result: result.catch(CatchUtil.usbFirmware(connection.deviceId)), cancel };
  }

  static readMotionBin(connection: DeviceConnection, dataType: MotionDataType, onProgress: DownloadProgressHandler) {
    return ServiceHardware.read.motionBinCall(connection, dataType, onProgress);
  }

  static motionMonitor(
    connection: DeviceConnection,
    dataType: MotionDataType,
    onSample: (sample: LiveMotionSample) => void,
  ) {
    return ServiceHardware.motionMonitor(connection, dataType, onSample);
  }
}

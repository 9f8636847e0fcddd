/*
 * Keeps the list of devices on the computer's own Bluetooth adapter, driven by the driver's
 * notifications instead of a poll timer. A change leads to `trigger`, which reads the driver's
 * current list and passes it to the inherited `handleConnect`, or puts that off while the manager
 * is blocked. Operations that go through `busy` share one queue and so take turns. `load` handles
 * the present list before it subscribes to changes, and `unset` ends the subscriptions and starts
 * a new queue. On macOS a map ties provisional identities to the real ids.
 */
import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection } from '#common/records/devices/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { baseConfig } from '#desktop/support/config/base-config';
import type { ConnectionConfig } from '#desktop/support/config/config';
import { Lock } from '#desktop/support/waiting';
import type { DeviceIdentity } from '../../device-identity';
import type { Subscription } from '../../driver-call';
import { ServiceHardware } from '../../service.hardware';
import { notify, type AnyDevice } from './abstract.connection';
import { Sticks } from './sticks';
import { WirelessConnection } from './wireless.connection';

const blockedRetryMs = 1000;
const provisional = { idsBelow: 1000, typeIdentifier: 10 };

/** The devices on the computer's own Bluetooth adapter, which does one thing at a time. */
export class NativeBleConnection extends WirelessConnection {
  static readonly managerName = 'NativeBleConnection';
  static override connections: DeviceConnection[] = [];
  static override isBlocked = false;
  protected static override stops = 0;
  protected static override settings = baseConfig().connection.nativeBluetooth;
  protected static override lostMap = new Map<DeviceConnection, NodeJS.Timeout>();
  protected static override failedLoadDeviceIds = new Set<number>();

  static isMac = process.platform === 'darwin';

  /** The provisional identity of each device that was read under one, by its real id. */
  private static readonly macMap = new Map<number, { id: number; type: number }>();
  private static subscriptions: Subscription[] = [];
  private static triggerRetry?: NodeJS.Timeout;
  private static queue = new Lock();

  static async set(settings: ConnectionConfig['nativeBluetooth']): Promise<void> {
    this.unset();
    this.settings = settings;
    await this.load();
  }

  static async reload(): Promise<void> {
    // Waits for its turn, so that the state is not cleared under a running operation.
    await this.queue.run(() => this.unset());
    await this.load();
  }

  static override unset(): void {
    super.unset();
    // `splice(0)` empties the array while handing out its content, so no subscription is ended
    // twice.
    this.subscriptions.splice(0).forEach((subscription) => subscription.unsubscribe());
    this.cancelTriggerRetry();
    // Work after a stop does not have to wait for what was queued before it. The older work may
    // still run, which is why `trigger` checks for a stop.
    this.queue = new Lock();
    this.macMap.clear();
  }

  static async devices(): Promise<DeviceIdentity[]> {
    // `Promise.try` turns a synchronous throw into a rejection as well, so either kind of failure
    // is logged and gives an empty list.
    return (await Promise.try(ServiceHardware.connectedNativeBle).catch(CatchUtil.log())) ?? [];
  }

  static async load(): Promise<void> {
    const wasStopped = this.watchStop();
    await this.trigger().catch(CatchUtil.log('NativeBleConnection.load'));
    // `unset` has already run by then, so subscriptions added now would outlive the stop they
    // belong to.
    if (wasStopped()) return;
    this.subscriptions.push(ServiceHardware.onNativeBleConnect(() => this.onListChange()));
    this.subscriptions.push(
      this.setOnAvailabilityHandle((isAvailable) => notify('onNativeBleAvailabilityChange', isAvailable)),
      this.setOnTurnedHandle((isOn) => {
        notify('onNativeBleTurned', isOn);
        if (!isOn) this.disconnectAll();
      }),
    );
  }

  /** Handles the driver's current device list. */
  static async trigger(): Promise<void> {
    if (this.isBlocked) return this.blockedTrigger();
    // This run reads the current list anyway, so a retry that still waits has nothing to add.
    this.cancelTriggerRetry();
    // Taken before queueing, so that a stop during the wait for a turn is noticed too.
    const wasStopped = this.watchStop();
    await this.busy(async () => {
      const devices = await this.devices();
      // A stick has stopped the scan, and what the adapter saw last cannot be reached without one.
      if (!wasStopped() && Sticks.bluetooth.length === 0) await this.handleConnect(devices);
    });
  }

  /** However many changes come during an operation, they are handled once, after it. */
  static blockedTrigger(): void {
    this.triggerRetry ??= setTimeout(() => {
      // Cleared first, because `trigger` may find the manager blocked again and must then be able
      // to set a new timer.
      this.triggerRetry = undefined;
      this.onListChange();
    }, blockedRetryMs);
  }

  static override busy<Result>(work: () => Promise<Result>): Promise<Result> {
    // The repeats run inside one turn, so other work waits until the last attempt has ended.
    return this.queue.run(() => this.retrying(work, ErrorEnum.BLE_DEVICE_MISSING));
  }

  /** macOS hides a device's address, so the adapter reports it under a made-up identity. */
  static isMacDevice({ id, deviceTypeIdentifier }: DeviceIdentity): boolean {
    // Id 500 with type 10 is provisional on macOS. Id 1000 is not, nor is 500 with another type.
    return this.isMac && id < provisional.idsBelow && deviceTypeIdentifier === provisional.typeIdentifier;
  }

  /**
   * If 41002 was read under id 500 and type 10, the driver's entry 500 is the same device,
   * although the ids differ. Comparisons between two records, and devices without a mapping,
   * follow the general rule.
   */
  static override isSame(connection: DeviceConnection, other: AnyDevice): boolean {
    const mapping = this.macMap.get(connection.deviceId);
    return mapping && 'id' in other
      ? other.id === mapping.id && other.deviceTypeIdentifier === mapping.type
      : super.isSame(connection, other);
  }

  /** A stick takes the place of the adapter. */
  static onBluetoothStickConnect(): void {
    // Not awaited: the records go at once, whether or not the scan can be stopped.
    Promise.try(() => this.stopScan()).catch(CatchUtil.log('NativeBleConnection.stopScan'));
    this.disconnectAll();
  }

  static async startScan(): Promise<void> {
    await this.busy(async () => ServiceHardware.nativeBle.startScan());
    // Devices that an earlier scan had found are no news to the driver.
    this.onListChange();
  }

  static stopScan() {
    return ServiceHardware.nativeBle.stopScan();
  }

  static getAvailability() {
    return ServiceHardware.nativeBle.getAvailability();
  }

  static getOn() {
    return ServiceHardware.nativeBle.getOn();
  }

  static setOnAvailabilityHandle(handler: (isAvailable: boolean) => void) {
    return ServiceHardware.nativeBle.onAvailabilityChange(handler);
  }

  static setOnTurnedHandle(handler: (isOn: boolean) => void) {
    return ServiceHardware.nativeBle.onTurned(handler);
  }

  /** Every failed attempt drops the device; one that succeeds lists it again. */
  protected static override readOrDisconnect(connection: DeviceConnection, read: () => Promise<DeviceConnection>) {
    return this.busy(() => read().catch(this.catchDisconnect(connection)));
  }

  protected static override async readNew(device: DeviceIdentity, isQuiet = false) {
    const isProvisional = this.isMacDevice(device);
    // The placeholder of a provisional device would show the pages a made-up id, so it is not
    // announced.
    const connection = await super.readNew(device, isQuiet || isProvisional);
    if (connection && isProvisional) {
      // Stored only after a successful read, because the real id is not known earlier. A device
      // that left meanwhile yields no connection and gets no mapping.
      this.macMap.set(connection.deviceId, { id: device.id, type: device.deviceTypeIdentifier });
    }
    return connection;
  }

  private static onListChange(): void {
    this.trigger().catch(CatchUtil.log('NativeBleConnection.onNativeBleConnect'));
  }

  private static disconnectAll(): void {
    // `remove` assigns a filtered copy, so the loop goes on over the former array and skips
    // nobody.
    for (const connection of this.connections) this.disconnectDevice(connection);
  }

  private static cancelTriggerRetry(): void {
    clearTimeout(this.triggerRetry);
    // `blockedTrigger` sets a timer only while this is undefined, so a stale value would suppress
    // every later retry.
    this.triggerRetry = undefined;
  }
}

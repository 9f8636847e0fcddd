/*
 * Polls a USB Bluetooth stick for devices in range and keeps the connection list in step with what
 * the polls report. A timer calls `listen`, which runs at most one cycle at a time: `devices`
 * reads the stick and the inherited `handleConnect` takes the result. Operations enter through
 * `busy` or `busyCall`, which hold off new cycles by a counter and wait for the running one. `set`
 * and `reload` clear the state before `load` fills the list and starts the timer again, and work
 * that outlives such a stop recognises it through `watchStop`.
 */
import { ErrorEnum } from '#common/error.enum';
import type { DeviceConnection } from '#common/records/devices/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { baseConfig } from '#desktop/support/config/base-config';
import type { ConnectionConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware } from '../../conversion/convert.hardware';
import type { DeviceIdentity } from '../../device-identity';
import type { CallHandle } from '../../driver-call';
import { ServiceHardware } from '../../service.hardware';
import { notify } from './abstract.connection';
import { Sticks } from './sticks';
import { WirelessConnection } from './wireless.connection';

const secondReadPauseMs = 600;

/** The devices behind a USB Bluetooth stick, which is polled for them whenever no operation needs it. */
export class BluetoothConnection extends WirelessConnection {
  static readonly managerName = 'BluetoothConnection';
  static override connections: DeviceConnection[] = [];
  static override isBlocked = false;
  protected static override stops = 0;
  protected static override settings = baseConfig().connection.bluetooth;
  protected static override lostMap = new Map<DeviceConnection, NodeJS.Timeout>();
  protected static override failedLoadDeviceIds = new Set<number>();

  static blockedIds: string[] = [];

  /**
   * Operations that have asked for the stick and not yet ended. Above zero, no new poll cycle
   * begins.
   */
  private static busyCount = 0;
  /** The latest reads of the stick, oldest first. */
  private static history: DeviceIdentity[][] = [];
  /** The running poll cycle. It never fails. */
  private static cycle?: Promise<void>;
  private static pollTimer?: NodeJS.Timeout;

  static async set(settings: ConnectionConfig['bluetooth']): Promise<void> {
    this.unset();
    this.settings = settings;
    await this.reload();
  }

  /**
   * Without a stick it returns before `unset`, so the present state stays. Otherwise `load` runs
   * as a busy operation, so the timer it starts cannot begin a cycle until `load` has ended.
   */
  static async reload(): Promise<void> {
    await this.cycle;
    if (this.stickId() === undefined) return;
    this.unset();
    await this.busy(() => this.load());
  }

  static override unset(): void {
    super.unset();
    this.blockedIds = [];
    this.cycle = undefined;
    this.busyCount = 0;
    this.stopListening();
  }

  static onStickConnect(): Promise<void> {
    return this.reload();
  }

  static onStickDisconnect(): void {
    for (const connection of this.connections) notify('onDeviceDisconnect', connection);
    this.unset();
  }

  /**
   * An admin with three sticks gets 3. With no stick at all it is still 1, as it is for other
   * users.
   */
  static maxParallel(): number {
    return Lib.isAdmin ? Math.max(1, Sticks.bluetooth.length) : 1;
  }

  /**
   * With two parallel operations allowed, one blocked id leaves polling on and the second turns it
   * off.
   */
  static updateBlocked(): void {
    this.isBlocked = this.blockedIds.length >= this.maxParallel();
  }

  static toBleId({ type, deviceId, deviceType }: DeviceConnection): string | undefined {
    return type === 'BLUETOOTH' ? `${deviceId}${deviceType?.id}` : undefined;
  }

  static stickId(): number | undefined {
    return Sticks.bluetooth.at(0);
  }

  /** Without a stick id, a poll covers every stick. */
  static scanStickId(): number | undefined {
    return this.maxParallel() > 1 ? undefined : this.stickId();
  }

  static isSameDevice(first: DeviceIdentity, second: DeviceIdentity): boolean {
    return (
      first.id === second.id &&
      first.deviceClassIdentifier === second.deviceClassIdentifier &&
      first.deviceTypeIdentifier === second.deviceTypeIdentifier
    );
  }

  /** One poll. It yields the union of the latest reads, because a single read often misses a device. */
  static async devices(): Promise<DeviceIdentity[]> {
    // Holding the array itself matters: `stopListening` replaces it, so a read that ends after a
    // stop goes into the discarded one.
    const { history } = this;
    const { stability, whiteList } = this.settings;
    // Drops the oldest read to make room. With a `stability` of 3, the first poll reads twice and
    // holds 2, the second drops one, reads twice and holds 3, and from then on one read per poll
    // is enough.
    history.shift();
    history.push(await ServiceHardware.connectedBluetooth(this.scanStickId()));
    if (history.length < stability) {
      await TimeUtil.wait(secondReadPauseMs);
      history.push(await ServiceHardware.connectedBluetooth(this.scanStickId()));
    }
    // Of equal identities the one from the oldest read stays. Without a white list every id
    // passes, with an empty one none does.
    return history
      .flat()
      .filter((device, index, all) => all.findIndex((other) => this.isSameDevice(device, other)) === index)
      .filter(({ id }) => !whiteList || whiteList.includes(id));
  }

  static async load(): Promise<void> {
    const wasStopped = this.watchStop();
    const logFailure = CatchUtil.log('BluetoothConnection.load');
    for (const device of (await this.devices().catch(logFailure)) ?? []) {
      const read = this.settings.eager ? ServiceHardware.read.device : ConvertHardware.notLoadedConnection;
      // A device whose read fails is logged and left out, and the loop goes on. After a stop no
      // further read is begun.
      const connection = wasStopped() ? undefined : await read(device).catch(logFailure);
      if (connection && !wasStopped()) this.connections.push(connection);
    }
    if (!wasStopped()) this.startListening();
  }

  static startListening(): void {
    // A timer that already runs is kept, so repeated calls never leave two of them.
    this.pollTimer ??= setInterval(() => this.listen(), this.settings.pollingInterval);
  }

  static stopListening(): void {
    clearInterval(this.pollTimer);
    this.pollTimer = undefined;
    this.history = [];
  }

  static listen(): void {
    if (this.busyCount > 0 || this.cycle || this.isBlocked) return;
    const wasStopped = this.watchStop();
    // The field is cleared after failures too, or `listen` would never poll again. After a stop it
    // may already hold a newer cycle, which must not be erased.
    this.cycle = this.devices()
      .then((devices) => (wasStopped() ? undefined : this.handleConnect(devices)))
      .catch(CatchUtil.log('bluetoothListening'))
      .finally(() => wasStopped() || (this.cycle = undefined));
  }

  /**
   * Polling resumes only after the last attempt, not between the repeats.
   */
  static override async busy<Result>(operation: () => Promise<Result>): Promise<Result> {
    const resume = await this.pausePolling();
    return this.retrying(operation, ErrorEnum.BLE_DEVICE_MISSING, ErrorEnum.ALREADY_IN_USE).finally(resume);
  }

  /** Polling stays paused until the call has ended. A long call is never repeated. */
  static override async busyCall<Result>(
    start: () => CallHandle<Result> | Promise<CallHandle<Result>>,
  ): Promise<CallHandle<Result>> {
    const resume = await this.pausePolling();
    try {
      const { result, cancel } = await start();
      return { result: result.finally(resume), cancel };
    } catch (failure) {
      // No result exists that could resume polling later, so it has to happen here.
      resume();
      throw failure;
    }
  }

  /** The next poll sees to it, if the device is in range. */
  protected static override onDoubt(): void {}

  /**
   * A device whose id is in `blockedIds` does not count as missing, even if the poll has not
   * listed it.
   */
  protected static override isMissing(connection: DeviceConnection, devices: readonly DeviceIdentity[]): boolean {
    return !this.blockedIds.some((key) => key === this.toBleId(connection)) && this.isOut(connection, devices);
  }

  private static async pausePolling(): Promise<() => void> {
    const wasStopped = this.watchStop();
    // Counted before the wait, so that no new cycle can slip in between the end of the running one
    // and the operation.
    this.busyCount++;
    await this.cycle;
    return () => {
      // `unset` has put the counter back to 0. Lowering it again would give -1, the next operation
      // would only raise it to 0, and polls would run in the middle of it.
      if (!wasStopped()) this.busyCount--;
    };
  }
}

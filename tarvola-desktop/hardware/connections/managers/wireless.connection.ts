import type { DeviceConnection } from '#common/records/devices/connection';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { ConvertHardware } from '../../conversion/convert.hardware';
import type { DeviceIdentity } from '../../device-identity';
import { RevertHardware } from '../../conversion/revert.hardware';
import { ServiceHardware } from '../../service.hardware';
import { notify } from './abstract.connection';
import { DirectConnection } from './direct.connection';

const retries = 5;
const retryPauseMs = 1000;
const blockedCheckMs = 1000;

/** What the two Bluetooth links share: devices come and go with the range, so a missing one gets some time to return. */
export abstract class WirelessConnection extends DirectConnection {
  protected static settings: { lostDuration: number; eager: boolean };
  /** The pending disconnect of each connection that is marked lost. */
  protected static lostMap: Map<DeviceConnection, NodeJS.Timeout>;
  /** Devices whose last read failed. They are tried again with every list, but reported only once. */
  protected static failedLoadDeviceIds: Set<number>;

  static override unset(): void {
    super.unset();
    for (const connection of this.lostMap.keys()) this.forgetLost(connection);
    this.failedLoadDeviceIds.clear();
  }

  static override remove(connection: DeviceConnection): void {
    super.remove(connection);
    for (const lost of this.lostMap.keys()) {
      if (!this.connections.includes(lost)) this.forgetLost(lost);
    }
  }

  static lostConnection(device: DeviceIdentity): DeviceConnection | undefined {
    return this.connections.find((connection) => connection.isBluetoothLost && this.isSame(connection, device));
  }

  static handleConnect(devices: readonly DeviceIdentity[]): Promise<void> {
    const markMissing = () => {
      for (const connection of this.connections) {
        if (!connection.isBluetoothLost && this.isMissing(connection, devices)) this.markLost(connection);
      }
    };
    return this.forEachDevice(devices, (device) => this.handleDevice(device), markMissing);
  }

  static loadDevice(connection: DeviceConnection): Promise<void> {
    const read = () => ServiceHardware.read.device(RevertHardware.connectionToDevice(connection));
    return this.replace(connection, 'onDeviceConnect', read);
  }

  protected static isMissing(connection: DeviceConnection, devices: readonly DeviceIdentity[]): boolean {
    return this.isOut(connection, devices);
  }

  /** Runs the operation again, up to five times, after exactly these failures. */
  protected static retrying<Result>(operation: () => Promise<Result>, ...failures: string[]): Promise<Result> {
    return operation().catch(CatchUtil.retry(operation, retries, retryPauseMs, ...failures));
  }

  private static async handleDevice(device: DeviceIdentity): Promise<void> {
    const listed = this.connections.find((connection) => this.isSame(connection, device));
    // It waits until the link is free.
    if (listed) void this.settleDoubt(listed);
    const lost = this.lostConnection(device);
    if (lost) {
      this.forgetLost(lost);
      lost.isBluetoothLost = false;
      notify('onBluetoothFound', lost);
    } else if (!listed) {
      const wasStopped = this.watchStop();
      const connection = await (this.settings.eager
        ? this.tryRead(device)
        : ConvertHardware.notLoadedConnection(device));
      if (connection && !wasStopped()) this.announce('onDeviceConnect', connection);
    }
  }

  private static async tryRead(device: DeviceIdentity): Promise<DeviceConnection | undefined> {
    const hasFailedBefore = this.failedLoadDeviceIds.has(device.id);
    try {
      const connection = await this.readNew(device, hasFailedBefore);
      this.failedLoadDeviceIds.delete(device.id);
      return connection;
    } catch (failure) {
      if (!hasFailedBefore) {
        LogUtil.error(`Failed to read device ${device.id}.`);
        notify('onDeviceLoading');
        this.failedLoadDeviceIds.add(device.id);
      }
      throw failure;
    }
  }

  private static markLost(connection: DeviceConnection): void {
    connection.isBluetoothLost = true;
    this.awaitReturn(connection);
    notify('onBluetoothLost', connection);
  }

  /** A link that is at work looks for no devices, so nothing can return meanwhile: the time then begins anew. */
  private static awaitReturn(connection: DeviceConnection, remaining = this.settings.lostDuration): void {
    const step = Math.min(remaining, blockedCheckMs);
    const goOn = () => {
      if (this.isBlocked) this.awaitReturn(connection);
      else if (remaining > step) this.awaitReturn(connection, remaining - step);
      else this.disconnectDevice(connection);
    };
    this.lostMap.set(connection, setTimeout(goOn, step));
  }

  private static forgetLost(connection: DeviceConnection): void {
    clearTimeout(this.lostMap.get(connection));
    this.lostMap.delete(connection);
  }
}

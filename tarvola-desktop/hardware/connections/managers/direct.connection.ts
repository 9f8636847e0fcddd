import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { CatchUtil } from '#desktop/support/catch.util';
import { ConvertHardware } from '../../conversion/convert.hardware';
import type { DeviceIdentity } from '../../device-identity';
import { DeviceOrder } from '../../device-order';
import type { CallHandle, FlashProgressHandler } from '../../driver-call';
import type { DataCallOptions, DownloadHandle } from '../../facade/read-service.hardware';
import { ServiceHardware } from '../../service.hardware';
import { AbstractConnection, notify } from './abstract.connection';
import type { FirmwareImage } from './link-manager';

/** A link on which devices answer without the user's help. Its manager says in `busy` how an operation gets its turn. */
export abstract class DirectConnection extends AbstractConnection {
  static busy<Result>(operation: () => Promise<Result>): Promise<Result> {
    return operation();
  }

  static busyCall<Result>(start: () => CallHandle<Result> | Promise<CallHandle<Result>>): Promise<CallHandle<Result>> {
    return this.busy(async () => start());
  }

  static reloadDevice(connection: DeviceConnection): Promise<void> {
    return this.replace(connection, 'onDeviceReload', () => ServiceHardware.read.connection(connection));
  }

  static readData(options: DataCallOptions): Promise<DownloadHandle> {
    return this.busyCall(() => ServiceHardware.read.dataCall(options));
  }

  static async deleteData(connection: DeviceConnection): Promise<void> {
    await this.change(connection, () => ServiceHardware.deleteData(connection));
    await this.settleDoubt(connection);
  }

  static writeParameter(connection: DeviceConnection, values: ParameterDataEntry[]) {
    return this.change(connection, () => ServiceHardware.write.parameter(connection, values));
  }

  static resetParameter(connection: DeviceConnection) {
    return this.change(connection, () => ServiceHardware.reset.parameter(connection));
  }

  static writeSchedule(connection: DeviceConnection, schedule: ScheduleDto) {
    return this.change(connection, () => ServiceHardware.write.schedule(connection, schedule));
  }

  static resetSchedule(connection: DeviceConnection, scheduleType: ScheduleType) {
    return this.change(connection, () => ServiceHardware.reset.schedule(connection, scheduleType));
  }

  static writeVirtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]) {
    return this.change(connection, () => ServiceHardware.write.virtualFence(connection, rules));
  }

  static resetVirtualFence(connection: DeviceConnection) {
    return this.change(connection, () => ServiceHardware.reset.virtualFence(connection));
  }

  static updateFirmware(
    connection: DeviceConnection,
    image: FirmwareImage,
    onProgress: FlashProgressHandler,
  ): Promise<CallHandle<unknown>> {
    return this.busyCall(() => ServiceHardware.write.firmwareCall(connection, image, onProgress));
  }

  private static change<Result>(connection: DeviceConnection, operation: () => Promise<Result>): Promise<Result> {
    return this.busy(operation).catch(this.catchChange(connection));
  }

  protected static override onDoubt(connection: DeviceConnection): void {
    void this.settleDoubt(connection);
  }

  /** Reads a device if it may hold something else than is known of it. One that cannot be read stays as it is. */
  protected static async settleDoubt(connection: DeviceConnection): Promise<void> {
    if (!DeviceOrder.isDoubted(connection)) return;
    await this.busy(() => ServiceHardware.read.connection(connection)).catch(CatchUtil.ignore());
    const isSettled = !DeviceOrder.isDoubted(connection);
    if (isSettled && this.connections.includes(connection)) notify('onDeviceReload', connection);
  }

  protected static async replace(
    connection: DeviceConnection,
    event: 'onDeviceConnect' | 'onDeviceReload',
    read: () => Promise<DeviceConnection>,
  ): Promise<void> {
    const hasLeft = this.watchDeparture(connection);
    const fresh = await this.readOrDisconnect(connection, read);
    if (hasLeft()) return;
    this.remove(connection);
    this.announce(event, fresh);
  }

  /** The answered function tells whether the record's device is gone for good, or with it the login. */
  protected static watchDeparture(_connection: DeviceConnection): () => boolean {
    return this.watchStop();
  }

  protected static readOrDisconnect(connection: DeviceConnection, read: () => Promise<DeviceConnection>) {
    return this.busy(read).catch(this.catchDisconnect(connection));
  }

  /**
   * Reads a device that has just appeared, while a placeholder keeps its place in the list. Yields nothing when the
   * placeholder has gone meanwhile, with its device or with the login.
   */
  protected static async readNew(device: DeviceIdentity, isQuiet = false): Promise<DeviceConnection | undefined> {
    const placeholder = ConvertHardware.loadingConnection(device);
    this.connections.push(placeholder);
    if (!isQuiet) notify('onDeviceLoading', placeholder);
    try {
      const connection = await ServiceHardware.read.device(device);
      return this.connections.includes(placeholder) ? connection : undefined;
    } finally {
      this.connections = this.connections.filter((listed) => listed !== placeholder);
    }
  }

  /** One device that cannot be read must not hide those after it: the first failure is raised only at the very end. */
  protected static async forEachDevice(
    devices: readonly DeviceIdentity[],
    handle: (device: DeviceIdentity) => Promise<void>,
    finish?: () => void,
  ): Promise<void> {
    const wasStopped = this.watchStop();
    const failures: unknown[] = [];
    for (const device of devices) {
      await handle(device).catch((failure: unknown) => failures.push(failure));
      if (wasStopped()) return;
    }
    finish?.();
    if (failures.length > 0) throw failures[0];
  }
}

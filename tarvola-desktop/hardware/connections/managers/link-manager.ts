/*
 * Describes the operations that a link's manager offers, so that its caller can use any link in
 * the same way. Short operations settle when they are done, while downloads and firmware updates
 * yield a handle for a call that goes on.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type { CallHandle, FlashProgressHandler } from '../../driver-call';
import type { DataCallOptions, DownloadHandle } from '../../facade/read-service.hardware';

export interface FirmwareImage {
  binary: Uint8Array;
}

/** What the connection service asks of the manager of any link, once it holds the connection's lock. */
export interface LinkManager {
  /** As it stands in the message of a refused lock. */
  readonly managerName: string;
  /**
   * Need not mean that a single operation runs: with several sticks it turns true only at the
   * limit.
   */
  isBlocked: boolean;

  disconnectDevice(connection: DeviceConnection): void;
  /** Devices on a cable are always loaded. */
  loadDevice?(connection: DeviceConnection): Promise<void>;
  /**
   * Where a manager heeds it, `false` keeps the device listed after the user has cancelled the
   * read.
   */
  reloadDevice(connection: DeviceConnection, disconnectOnCancel?: boolean): Promise<void>;
  readData(options: DataCallOptions): Promise<DownloadHandle>;
  deleteData(connection: DeviceConnection): Promise<unknown>;
  writeParameter(connection: DeviceConnection, values: ParameterDataEntry[]): Promise<unknown>;
  resetParameter(connection: DeviceConnection): Promise<unknown>;
  writeSchedule(connection: DeviceConnection, schedule: ScheduleDto): Promise<unknown>;
  resetSchedule(connection: DeviceConnection, scheduleType: ScheduleType): Promise<unknown>;
  writeVirtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]): Promise<unknown>;
  resetVirtualFence(connection: DeviceConnection): Promise<unknown>;
  /**
   * Fulfilment means only that the update has started. Its end and its failure come through the
   * handle's `result`.
   */
  updateFirmware(
    connection: DeviceConnection,
    image: FirmwareImage,
    onProgress: FlashProgressHandler,
  ): Promise<CallHandle<unknown>>;
}

/*
 * Offers the reading operations on a device, each composed of the same three stages.
 * `RevertHardware` turns the arguments into the driver's form, `ReadInterfaceHardware` makes the
 * call from them, and `ConvertHardware` runs it and passes its data to a pipe that yields the
 * answer. Downloads hand out a handle that can be cancelled, and consume their data chunk by chunk
 * through `onData`; the other reads just promise their answer.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { MotionHardware } from '#desktop/motion/store/motion.hardware';
import { LogUtil } from '#desktop/support/log.util';
import { ConvertHardware, type DecodedTelemetry } from '../conversion/convert.hardware';
import { RevertHardware } from '../conversion/revert.hardware';
import type { DeviceIdentity } from '../device-identity';
import type { CallHandle, DownloadProgressHandler, StatusHandler } from '../driver-call';
import { ReadInterfaceHardware } from '../interface/read-interface.hardware';
import { PipeHardware } from '../pipes/pipe.hardware';
import { ReadPipeHardware } from '../pipes/read-pipe.hardware';

export interface DataCallOptions {
  connection: DeviceConnection;
  dataType: DeviceDataType;
  onProgress?: DownloadProgressHandler;
  onStatus?: StatusHandler;
  /** Uploads the records even when the device's synchronisation is switched off. */
  forceUpload?: boolean;
}

/** Its result succeeds only when everything that the device sent is stored. */
export type DownloadHandle = CallHandle<AvailableDataEntry | undefined>;

export class ReadServiceHardware {
  static async dataCall(options: DataCallOptions): Promise<DownloadHandle> {
    const { connection, dataType, onProgress, onStatus, forceUpload } = options;
    // The handler is awaited while the options are put together, so the store is ready before the
    // driver call exists and no chunk can arrive too early.
    const call = ReadInterfaceHardware.data({
      _device: RevertHardware.connection(connection),
      _dataType: RevertHardware.deviceData(dataType),
      onData: await ReadPipeHardware.data(dataType, connection),
      onProgress,
    });
    // `forceUpload` goes to the closing pipe alone; the chunks are stored in the same way with or
    // without it.
    return ConvertHardware.call(call, ReadPipeHardware.dataDone(dataType, connection, forceUpload), onStatus);
  }

  /** Continues the file that `MotionHardware.prepareRead` has chosen. */
  static async motionBinCall(
    connection: DeviceConnection,
    dataType: MotionDataType,
    onProgress?: DownloadProgressHandler,
  ): Promise<DownloadHandle> {
    // Start block and file name come from one and the same lookup. They belong together: blocks
    // from another start would be appended behind the wrong place in the file.
    const { startBlock, blockAmount, binName } = await MotionHardware.readVariables(dataType, connection);
    LogUtil.do(`motionBinCall startBlock: ${startBlock}`);
    const call = ReadInterfaceHardware.motionBin({
      _device: RevertHardware.connection(connection),
      _dataType: RevertHardware.motionData(dataType),
      onData: ReadPipeHardware.motionBin(binName),
      onProgress,
      startBlock,
      blockAmount,
    });
    return ConvertHardware.call(call, ReadPipeHardware.motionBinDone(dataType, connection));
  }

  /**
   * Answers the bytes themselves and involves neither the motion file nor its variables, so it can
   * be used to compare a file with the device.
   */
  static async motionSector(
    connection: DeviceConnection,
    dataType: MotionDataType,
    start: number,
    count: number,
  ): Promise<Buffer> {
    const device = RevertHardware.connection(connection);
    const call = ReadInterfaceHardware.motionSector(device, RevertHardware.motionData(dataType), start, count);
    return ConvertHardware.result(call, PipeHardware.toBuffer());
  }

  /** Reads the device again, into a new record. */
  static async connection(connection: DeviceConnection): Promise<DeviceConnection> {
    // Goes by the identity under which the adapter knows the device, not simply by `deviceId`, so
    // a device with a provisional id is reached again.
    return ReadServiceHardware.device(RevertHardware.connectionToDevice(connection));
  }

  static async device(device: DeviceIdentity): Promise<DeviceConnection> {
    const call = ReadInterfaceHardware.device(RevertHardware.device(device));
    // The pipe is given the identity along with the data, so the new record can be related to the
    // link over which it was read.
    return ConvertHardware.result(call, ReadPipeHardware.device(device.connectionType, device));
  }

  static async schedule(connection: DeviceConnection, type: ScheduleType): Promise<ScheduleDto | undefined> {
    const call = ReadInterfaceHardware.schedule(RevertHardware.connection(connection), type);
    // Undefined is a regular answer here, so callers have to tell a schedule that is not there
    // from a failed read, which rejects.
    return ConvertHardware.resultIfAny(call, ReadPipeHardware.schedule());
  }

  static async factorySchedule(connection: DeviceConnection, type: ScheduleType): Promise<ScheduleDto | undefined> {
    // Shares the pipe with `schedule`; just the driver request differs.
    const call = ReadInterfaceHardware.factorySchedule(RevertHardware.connection(connection), type);
    return ConvertHardware.resultIfAny(call, ReadPipeHardware.schedule());
  }

  static async virtualFence(connection: DeviceConnection): Promise<VirtualFenceConstructionRuleDto[]> {
    const call = ReadInterfaceHardware.virtualFence(RevertHardware.connection(connection));
    // Uses `result` instead of `resultIfAny`, so the answer is typed as a list and callers need
    // not expect undefined.
    return ConvertHardware.result(call, ReadPipeHardware.virtualFence());
  }

  static async parameter(
    connection: DeviceConnection,
    parameter: { subsystemIdentifier: number; identifier: number },
  ): Promise<DecodedTelemetry> {
    const device = RevertHardware.connection(connection);
    // The two identifiers are enough for the request, so a parameter can be read without its
    // catalogue record. The answer is decoded telemetry, not the raw bytes that `parameterData`
    // produces for writing.
    const call = ReadInterfaceHardware.parameter(device, RevertHardware.parameter(parameter));
    return ConvertHardware.result(call, ReadPipeHardware.parameter());
  }
}

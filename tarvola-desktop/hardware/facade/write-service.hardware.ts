/*
 * Sends parameters, schedules, virtual fences and firmware to a connected device. Each write
 * reverts the record for the driver, builds the call and joins it to a pipe that handles the
 * answer. Parameters differ from the rest in that their values have to be encoded first, which is
 * asynchronous, so even their handle comes as a promise.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { SuccessResult } from '#common/records/result';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { ConvertHardware } from '../conversion/convert.hardware';
import { RevertHardware } from '../conversion/revert.hardware';
import type { CallHandle, FlashProgressHandler, StatusHandler } from '../driver-call';
import { WriteInterfaceHardware } from '../interface/write-interface.hardware';
import { PipeHardware } from '../pipes/pipe.hardware';
import { WritePipeHardware } from '../pipes/write-pipe.hardware';

/** One refused value fails the write before the device hears of any. */
async function parameterWrite(connection: DeviceConnection, entries: ParameterDataEntry[]) {
  const device = RevertHardware.connection(connection);
  return WriteInterfaceHardware.parameter(device, await RevertHardware.parameters(entries, connection));
}

export class WriteServiceHardware {
  /**
   * Only this form can skip the upload; `parameterCall` leaves the pipe to its default.
   */
  static async parameter(
    connection: DeviceConnection,
    entries: ParameterDataEntry[],
    skipUpload = false,
  ): Promise<ParameterDataEntry[]> {
    const call = await parameterWrite(connection, entries);
    // The pipe gets the entries as the caller gave them, while the device was sent the encoded
    // ones.
    return ConvertHardware.result(call, WritePipeHardware.parameter(connection, entries, skipUpload));
  }

  /**
   * Two waits are needed: the promise ends when the values are encoded and the handle exists, the
   * handle's `result` when the write is done.
   */
  static async parameterCall(
    connection: DeviceConnection,
    entries: ParameterDataEntry[],
    onStatus?: StatusHandler,
  ): Promise<CallHandle<ParameterDataEntry[]>> {
    const call = await parameterWrite(connection, entries);
    return ConvertHardware.call(call, WritePipeHardware.parameter(connection, entries), onStatus);
  }

  static async schedule(connection: DeviceConnection, schedule: ScheduleDto): Promise<void> {
    return WriteServiceHardware.scheduleCall(connection, schedule).result;
  }

  static scheduleCall(connection: DeviceConnection, schedule: ScheduleDto, onStatus?: StatusHandler): CallHandle {
    // The schedule is passed on unchanged, with whatever `userDefined` flag it carries.
    const call = WriteInterfaceHardware.schedule(RevertHardware.connection(connection), schedule);
    return ConvertHardware.call(call, WritePipeHardware.schedule(connection, schedule), onStatus);
  }

  static async virtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]): Promise<void> {
    return WriteServiceHardware.virtualFenceCall(connection, rules).result;
  }

  static virtualFenceCall(
    connection: DeviceConnection,
    rules: VirtualFenceConstructionRuleDto[],
    onStatus?: StatusHandler,
  ): CallHandle {
    // Device and pipe get the same rules, so that the record ends up with what was written.
    const call = WriteInterfaceHardware.virtualFence(RevertHardware.connection(connection), rules);
    return ConvertHardware.call(call, WritePipeHardware.virtualFence(connection, rules), onStatus);
  }

  static firmwareCall(
    connection: DeviceConnection,
    { binary }: { binary: Uint8Array },
    onProgress?: FlashProgressHandler,
    onStatus?: StatusHandler,
  ): CallHandle<SuccessResult> {
    // Progress is reported by the driver call itself, whereas status goes through the converter
    // below.
    const call = WriteInterfaceHardware.firmware(RevertHardware.connection(connection), binary, onProgress);
    // This pipe is not given the connection, so the call does not bring the record's firmware
    // version up to date; it reports success only.
    return ConvertHardware.call(call, PipeHardware.success(), onStatus);
  }
}

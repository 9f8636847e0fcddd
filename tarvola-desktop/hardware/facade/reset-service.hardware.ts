/*
 * Offers each reset in two forms: one returns a call handle and accepts a status handler, the
 * other only awaits that handle's result. The handle form turns the record into what the driver
 * expects, builds the driver call and joins it to the pipe that deals with the answer.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { ConvertHardware } from '../conversion/convert.hardware';
import { RevertHardware } from '../conversion/revert.hardware';
import type { CallHandle, StatusHandler } from '../driver-call';
import { ResetInterfaceHardware } from '../interface/reset-interface.hardware';
import { ResetPipeHardware } from '../pipes/reset-pipe.hardware';

/** Takes the user's settings off a device, so that the factory's apply again. */
export class ResetServiceHardware {
  static async parameter(connection: DeviceConnection): Promise<void> {
    return ResetServiceHardware.parameterCall(connection).result;
  }

  /**
   * Not async, so an error while the call is being built is thrown at once; `parameter` turns the
   * same error into a rejection.
   */
  static parameterCall(connection: DeviceConnection, onStatus?: StatusHandler): CallHandle {
    const call = ResetInterfaceHardware.parameter(RevertHardware.connection(connection));
    return ConvertHardware.call(call, ResetPipeHardware.parameter(connection), onStatus);
  }

  static async schedule(connection: DeviceConnection, type: ScheduleType): Promise<void> {
    return ResetServiceHardware.scheduleCall(connection, type).result;
  }

  /**
   * Driver call and pipe must get the same type, or the record would be changed for a schedule
   * that the device still has.
   */
  static scheduleCall(connection: DeviceConnection, type: ScheduleType, onStatus?: StatusHandler): CallHandle {
    const call = ResetInterfaceHardware.schedule(RevertHardware.connection(connection), type);
    return ConvertHardware.call(call, ResetPipeHardware.schedule(connection, type), onStatus);
  }

  static async virtualFence(connection: DeviceConnection): Promise<void> {
    return ResetServiceHardware.virtualFenceCall(connection).result;
  }

  static virtualFenceCall(connection: DeviceConnection, onStatus?: StatusHandler): CallHandle {
    const call = ResetInterfaceHardware.virtualFence(RevertHardware.connection(connection));
    return ConvertHardware.call(call, ResetPipeHardware.virtualFence(connection), onStatus);
  }
}

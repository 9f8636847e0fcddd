/*
 * Makes the pipes that run after a reset. Parameters and fence rules go through the write pipes
 * without values, while a schedule has steps of its own, because the write pipe takes the type
 * from a schedule and here there is only the type.
 */
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { ScheduleHelp } from '#common/schedule-help';
import { Lib } from '#desktop/support/lib';
import { DeviceOrder } from '../device-order';
import { ConnectionPipeHardware } from './connection-pipe.hardware';
import { DatabasePipeHardware } from './database-pipe.hardware';
import { UploadPipeHardware } from './upload-pipe.hardware';
import { WritePipeHardware } from './write-pipe.hardware';

/** To the database, the live record and the cloud, a reset is a write of nothing. */
export class ResetPipeHardware {
  static parameter(connection: DeviceConnection) {
    return async (): Promise<void> => {
      // Read when the pipe runs. Factory entries stay out, and the others lose their `data`: `{
      // parameterId: 5, isUserData: true, data: '10' }` becomes `{ parameterId: 5, isUserData:
      // true }`.
      const cleared = (connection.device?.parameterDataList ?? [])
        .filter(({ isUserData }) => isUserData)
        .map(({ parameterId, isUserData }) => ({ parameterId, isUserData }));
      await WritePipeHardware.parameter(connection, cleared)();
    };
  }

  static schedule(connection: DeviceConnection, scheduleType: ScheduleType) {
    return async (): Promise<void> => {
      await DeviceOrder.change(connection, async () => {
        if (!Lib.isAdmin) await DatabasePipeHardware.schedule(ScheduleHelp.toId(scheduleType, connection.deviceId));
        ConnectionPipeHardware.schedule(connection, scheduleType);
      });
      // Only the type and the user mark are sent, with no schedule content.
      await UploadPipeHardware.schedule(connection, { scheduleType, userDefined: true });
    };
  }

  static virtualFence(connection: DeviceConnection) {
    return WritePipeHardware.virtualFence(connection);
  }
}

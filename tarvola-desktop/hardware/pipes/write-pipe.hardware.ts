/*
 * Makes the pipes that run once a device has taken new parameters, a schedule or fence rules.
 * Database and live record change together within `DeviceOrder.change`; the upload waits outside
 * it, so that a slow cloud doesn't prolong that step.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { ScheduleHelp } from '#common/schedule-help';
import { Lib } from '#desktop/support/lib';
import { DeviceOrder } from '../device-order';
import { ConnectionPipeHardware } from './connection-pipe.hardware';
import { DatabasePipeHardware } from './database-pipe.hardware';
import { UploadPipeHardware } from './upload-pipe.hardware';

/** Carries what a device has accepted to the local database, the live record and the cloud, in this order. */
export class WritePipeHardware {
  /**
   * Entries without `data` come from a reset. `skipUpload` is for a caller that tells the cloud in
   * another way.
   */
  static parameter(connection: DeviceConnection, entries: ParameterDataEntry[], skipUpload = false) {
    return async (): Promise<ParameterDataEntry[]> => {
      await DeviceOrder.change(connection, async () => {
        if (!Lib.isAdmin) await DatabasePipeHardware.parameter(connection, entries);
        await ConnectionPipeHardware.parameter(connection, entries);
      });
      if (!skipUpload) await UploadPipeHardware.parameter(connection, entries);
      return entries;
    };
  }

  static schedule(connection: DeviceConnection, schedule: ScheduleDto) {
    return async (): Promise<void> => {
      const scheduleId = ScheduleHelp.toId(schedule.scheduleType, connection.deviceId);
      await DeviceOrder.change(connection, async () => {
        if (!Lib.isAdmin) await DatabasePipeHardware.schedule(scheduleId, schedule);
        // The type is passed separately, because a reset calls this with a type and no schedule.
        ConnectionPipeHardware.schedule(connection, schedule.scheduleType, schedule);
      });
      await UploadPipeHardware.schedule(connection, schedule);
    };
  }

  /**
   * Without `rules` this is the reset of the fence.
   */
  static virtualFence(connection: DeviceConnection, rules?: VirtualFenceConstructionRuleDto[]) {
    return async (): Promise<void> => {
      await DeviceOrder.change(connection, async () => {
        if (!Lib.isAdmin) await DatabasePipeHardware.virtualFence(connection.deviceId, rules);
        ConnectionPipeHardware.virtualFence(connection, rules);
      });
      // The upload takes the rules from `connection.device` and not from `rules`, so the live
      // record must be changed before it.
      await UploadPipeHardware.virtualFence(connection);
    };
  }
}

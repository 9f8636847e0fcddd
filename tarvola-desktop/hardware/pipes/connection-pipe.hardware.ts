import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { LiveRecords } from '../live-records';
import { QueryHardware } from '../query.hardware';

const isSameValue = (one: ParameterDataEntry, other: ParameterDataEntry) =>
  one.parameterId === other.parameterId && Boolean(one.isUserData) === Boolean(other.isUserData);

/**
 * Brings a device's live records up to date after a write or a reset, without reading it again. They share the stored
 * device.
 */
export class ConnectionPipeHardware {
  static async parameter(connection: DeviceConnection, written: ParameterDataEntry[]): Promise<void> {
    const { device, cameraId: formerCameraId } = connection;
    if (!device?.parameterDataList) return;
    device.parameterDataList = device.parameterDataList.map(
      (entry) => written.find((candidate) => isSameValue(candidate, entry)) ?? entry,
    );
    const state = await QueryHardware.findConnectionParameter(device.parameterDataList);
    device.cameraId = state.cameraId;
    LiveRecords.learn(connection, state);
    if (state.cameraId !== formerCameraId) {
      const camera = state.cameraId ? await QueryHardware.getOwnCamera(state.cameraId) : undefined;
      LiveRecords.learn(connection, { camera });
    }
  }

  /** Replaces or removes the user's schedule of the type; the factory's stays. */
  static schedule({ device }: DeviceConnection, type: ScheduleType, schedule?: ScheduleDto): void {
    if (!device) return;
    const others = device.schedules?.filter((other) => other.scheduleType !== type || other.userDefined === false);
    device.schedules = schedule ? [...(others ?? []), schedule] : others;
  }

  static virtualFence({ device }: DeviceConnection, fenceRules?: VirtualFenceConstructionRuleDto[]): void {
    if (device) device.virtualFenceConstructionRules = fenceRules;
  }
}

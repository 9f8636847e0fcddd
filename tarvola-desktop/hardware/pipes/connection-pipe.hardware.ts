import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { LiveRecords } from '../live-records';
import { QueryHardware } from '../query.hardware';

const isSameValue = (one: ParameterDataEntry, other: ParameterDataEntry) =>
  one.parameterId === other.parameterId && Boolean(one.isUserData) === Boolean(other.isUserData);

/** Brings a device's live records up to date after a write or a reset, without reading it again. */
export class ConnectionPipeHardware {
  static async parameter(connection: DeviceConnection, written: ParameterDataEntry[]): Promise<void> {
    const { device, cameraId: formerCameraId } = connection;
    if (!device?.parameterDataList) return;
    const parameterDataList = device.parameterDataList.map(
      (entry) => written.find((candidate) => isSameValue(candidate, entry)) ?? entry,
    );
    const state = await QueryHardware.findConnectionParameter(parameterDataList);
    LiveRecords.learn(connection, { ...state, device: { ...device, parameterDataList, cameraId: state.cameraId } });
    if (state.cameraId !== formerCameraId) {
      const camera = state.cameraId ? await QueryHardware.getOwnCamera(state.cameraId) : undefined;
      LiveRecords.learn(connection, { camera });
    }
  }

  /** Replaces or removes the user's schedule of the type; the factory's stays. */
  static schedule(connection: DeviceConnection, type: ScheduleType, schedule?: ScheduleDto): void {
    const { device } = connection;
    if (!device) return;
    const others = device.schedules?.filter((other) => other.scheduleType !== type || other.userDefined === false);
    const schedules = schedule ? [...(others ?? []), schedule] : others;
    LiveRecords.learn(connection, { device: { ...device, schedules } });
  }

  static virtualFence(connection: DeviceConnection, virtualFenceConstructionRules?: VirtualFenceConstructionRuleDto[]) {
    const { device } = connection;
    if (device) LiveRecords.learn(connection, { device: { ...device, virtualFenceConstructionRules } });
  }
}

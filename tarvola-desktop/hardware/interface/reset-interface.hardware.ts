import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { DeviceReference } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { LogUtil } from '#desktop/support/log.util';

@LogUtil.onMethods
export class ResetInterfaceHardware {
  static parameter({ deviceContext }: DeviceReference) {
    return DriverCalls.Parameter.resetUserParameter(deviceContext);
  }

  static schedule({ deviceContext }: DeviceReference, type: ScheduleType) {
    return DriverCalls.Schedules.clearUserSchedule(deviceContext, type);
  }

  static virtualFence({ deviceContext }: DeviceReference) {
    return DriverCalls.Schedules.clearUserPolygonSchedule(deviceContext);
  }
}

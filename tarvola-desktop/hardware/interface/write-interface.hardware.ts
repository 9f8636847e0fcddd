import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type { DeviceReference, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { LogUtil } from '#desktop/support/log.util';
import { ConvertHardware } from '../conversion/convert.hardware';
import type { FlashProgressHandler } from '../driver-call';

@LogUtil.onMethods
export class WriteInterfaceHardware {
  static parameter({ deviceContext }: DeviceReference, items: TelemetryItem[]) {
    return DriverCalls.Parameter.writeParameter(deviceContext, items, true);
  }

  /** Marks the schedule as the user's. */
  static schedule({ deviceContext }: DeviceReference, schedule: ScheduleDto) {
    return DriverCalls.Schedules.writeSchedule(deviceContext, schedule);
  }

  static virtualFence({ deviceContext }: DeviceReference, rules: VirtualFenceConstructionRuleDto[]) {
    return DriverCalls.Schedules.writePolygonSchedule(deviceContext, rules);
  }

  /** Ends with the driver's answer, whether or not its progress has reached 100 %. */
  static firmware({ deviceContext }: DeviceReference, image: Uint8Array, onProgress?: FlashProgressHandler) {
    return DriverCalls.Devices.flashFirmware(deviceContext, image).setProgressHandler((progress) =>
      onProgress?.(ConvertHardware.progress(progress)),
    );
  }
}

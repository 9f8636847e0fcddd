import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type {
  DeviceRecord,
  DeviceReference,
  DriverDataType,
  TelemetryItem,
} from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { LogUtil } from '#desktop/support/log.util';
import type { DownloadArguments } from './download';
import { ReadInterfaceHardware } from './read-interface.hardware';

/** The device of every call is the terminal; the ids are those of the devices that it stores. */
@LogUtil.onMethods
export class TerminalInterfaceHardware {
  static getCollars({ deviceContext }: DeviceReference) {
    return DriverCalls.Terminal.getStoredCollars(deviceContext);
  }

  static addCollar({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.addCollar(deviceContext, collarId);
  }

  static removeCollar({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.removeCollar(deviceContext, collarId);
  }

  static getDropOffs({ deviceContext }: DeviceReference) {
    return DriverCalls.Terminal.getStoredDropOffs(deviceContext);
  }

  static addDropOff({ deviceContext }: DeviceReference, dropOffId: number) {
    return DriverCalls.Terminal.addDropOff(deviceContext, dropOffId);
  }

  static removeDropOff({ deviceContext }: DeviceReference, dropOffId: number) {
    return DriverCalls.Terminal.removeDropOff(deviceContext, dropOffId);
  }

  static clearDataAll({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarData.clearAll(deviceContext, collarId);
  }

  static clearDataType({ deviceContext }: DeviceReference, collarId: number, type: DriverDataType) {
    return DriverCalls.Terminal.CollarData.clearType(deviceContext, collarId, type);
  }

  static downloadData(request: DownloadArguments<DeviceRecord[]> & { collarId: number }) {
    return ReadInterfaceHardware.data(request);
  }

  static getTelemetry({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarConfig.readDownloadedTelemetry(deviceContext, collarId);
  }

  static clearTelemetry({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarConfig.eraseDownloadedTelemetry(deviceContext, collarId);
  }

  static getParameterCommand({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarConfig.getRemoteParameterCommand(deviceContext, collarId);
  }

  static setParameterCommand({ deviceContext }: DeviceReference, collarId: number, items: TelemetryItem[]) {
    return DriverCalls.Terminal.CollarConfig.setRemoteParameterCommand(deviceContext, collarId, items);
  }

  static appendParameterCommand({ deviceContext }: DeviceReference, collarId: number, items: TelemetryItem[]) {
    return DriverCalls.Terminal.CollarConfig.appendRemoteParameterCommand(deviceContext, collarId, items);
  }

  static clearParameterCommand({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarConfig.clearRemoteParameterCommand(deviceContext, collarId);
  }

  static clearAllSchedules({ deviceContext }: DeviceReference, collarId: number) {
    return DriverCalls.Terminal.CollarConfig.clearAllSchedules(deviceContext, collarId);
  }

  static clearSchedule({ deviceContext }: DeviceReference, collarId: number, type: ScheduleType) {
    return DriverCalls.Terminal.CollarConfig.clearSchedule(deviceContext, collarId, type);
  }

  static getSchedule({ deviceContext }: DeviceReference, collarId: number, type: ScheduleType) {
    return DriverCalls.Terminal.CollarConfig.getStoredRemoteSchedule(deviceContext, collarId, type);
  }

  static setSchedule({ deviceContext }: DeviceReference, collarId: number, schedule: ScheduleDto) {
    return DriverCalls.Terminal.CollarConfig.setStoredRemoteSchedule(deviceContext, collarId, schedule);
  }
}

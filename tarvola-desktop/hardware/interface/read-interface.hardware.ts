import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  DeviceRecord,
  DeviceReference,
  DriverDataType,
  ParameterRequest,
} from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { LogUtil } from '#desktop/support/log.util';
import { type DownloadArguments, downloadBlocks, downloadRecords, type MotionDownloadArguments } from './download';

@LogUtil.onMethods
export class ReadInterfaceHardware {
  static data(request: DownloadArguments<DeviceRecord[]>) {
    const { _device, _dataType, collarId } = request;
    const download =
      collarId === undefined
        ? DriverCalls.Data.downloadData(_device.deviceContext, _dataType)
        : DriverCalls.Terminal.CollarData.download(_device.deviceContext, collarId, _dataType);
    return downloadRecords(request, (handler) => download.setDownloadHandler(handler));
  }

  static motionBin(request: MotionDownloadArguments) {
    const { _device, _dataType, startBlock } = request;
    return downloadBlocks(request, (handler) =>
      DriverCalls.Data.downloadBinaryData(_device.deviceContext, _dataType, handler, startBlock),
    );
  }

  static motionSector({ deviceContext }: DeviceReference, type: DriverDataType, start: number, count: number) {
    return DriverCalls.Data.readBinaryData(deviceContext, type, start, count);
  }

  static device({ deviceContext }: DeviceReference) {
    return DriverCalls.Parameter.readDeviceTelemetry(deviceContext);
  }

  static parameter({ deviceContext }: DeviceReference, request: ParameterRequest) {
    return DriverCalls.Parameter.readParameter(deviceContext, request);
  }

  static schedule({ deviceContext }: DeviceReference, type: ScheduleType) {
    return DriverCalls.Schedules.readSchedule(deviceContext, type);
  }

  static factorySchedule({ deviceContext }: DeviceReference, type: ScheduleType) {
    return DriverCalls.Schedules.readFactorySchedule(deviceContext, type);
  }

  static virtualFence({ deviceContext }: DeviceReference) {
    return DriverCalls.Schedules.readPolygonSchedule(deviceContext);
  }
}

import type {
  DeviceRecord,
  DeviceTarget,
  DownloadProgress,
  DriverDataType,
  MonitorSample,
  Progress,
} from '../../contract/records';
import { Assembly } from '../../host/assembly';
import { binaryDownload, type PacketHandler } from '../binary-download';
import type { DeviceAccess } from '../device-access';
import { Events } from '../events';
import { JSONConvert } from '../json-convert';
import { DownloadAccess } from '../stream-access';
import { type ModuleOperation, Wrappers } from '../wrappers';

export type RecordHandler = (progress: DownloadProgress<DeviceRecord[]>) => void;
export type RecordDownload = DownloadAccess<DeviceRecord[]>;

const { DataExports, FunctionExports } = Assembly.Exports;

export function recordDownload(device: DeviceTarget, operation: ModuleOperation, handler?: RecordHandler) {
  const download: RecordDownload = new DownloadAccess(Wrappers.any(device, operation));
  return handler ? download.setDownloadHandler(handler) : download;
}

function downloadData(device: DeviceTarget, type: DriverDataType): RecordDownload;
function downloadData(device: DeviceTarget, type: DriverDataType, handler: RecordHandler): DeviceAccess;
function downloadData(device: DeviceTarget, type: DriverDataType, handler?: RecordHandler) {
  return recordDownload(device, (token) => DataExports.DownloadData(token, type, true), handler);
}

export const dataCalls = {
  dataContent: (device: DeviceTarget) => Wrappers.any(device, DataExports.DataContent, JSONConvert.dataContent),
  downloadData,

  downloadBinaryData: (device: DeviceTarget, type: DriverDataType, handler: PacketHandler, startBlock = 0) =>
    binaryDownload.start(Wrappers.requestToken(device), device, type, startBlock, handler),

  /** `count` sectors of the motion memory. */
  readBinaryData: (device: DeviceTarget, type: DriverDataType, start: number, count: number) =>
    Wrappers.any(device, (token) => DataExports.ReadData(token, type, start, count, false), JSONConvert.byteArray),

  readData: (device: DeviceTarget, type: DriverDataType, start: number, count: number) =>
    Wrappers.any(
      device,
      (token) => DataExports.ReadData(token, type, start, count, true),
      JSONConvert.read<DeviceRecord[]>,
    ),

  /** Runs until it is cancelled. */
  dataMonitor: (device: DeviceTarget, type: DriverDataType, handler: (sample: MonitorSample) => void) =>
    Wrappers.listening(device, Events.subscribeDataMonitor, handler, (token) =>
      FunctionExports.DataMonitor(token, type),
    ),

  deleteAllCollarData: (device: DeviceTarget, handler: (progress: Progress) => void = () => undefined) =>
    Wrappers.listening(device, Events.subscribeDeleteProgress, handler, DataExports.DeleteAllCollarData),
};

import type { CallToken, Topic } from '../contract/driver-result';
import type {
  DeviceContext,
  DeviceReference,
  DeviceStatus,
  DownloadProgress,
  MonitorSample,
  Progress,
} from '../contract/records';
import { EventManagement, type Unsubscribe } from './event-management';
import { JSONConvert } from './json-convert';

export type Subscribe<Message> = (call: CallToken, handler: (message: Message) => void) => Unsubscribe;

function perCall<Message>(topic: Topic): Subscribe<Message> {
  return ({ callID }, handler) => EventManagement.subscribeEventDefault(topic, callID, handler);
}

export const Events = {
  NotifyEvent: EventManagement.notify,

  subscribeDeviceList(handler: (devices: DeviceReference[]) => void): Unsubscribe {
    const convert = JSONConvert.array(JSONConvert.identity<DeviceReference>);
    return EventManagement.subscribeEvent('DeviceList', 0, convert, handler);
  },

  subscribeConnectionState: perCall<DeviceStatus>('ConnectionState'),
  subscribeDataDownload: perCall<DownloadProgress<unknown>>('DataDownload'),
  subscribeDataUpload: perCall<Progress>('UploadProgress'),
  subscribeDeleteProgress: perCall<Progress>('DataDeletion'),
  subscribeDataMonitor: perCall<MonitorSample>('DataMonitor'),
  subscribeHelloPackets: perCall<DeviceContext>('ListenHelloPackets'),
};

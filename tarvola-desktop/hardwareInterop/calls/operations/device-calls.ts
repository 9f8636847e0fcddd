import type { DeviceContext, DeviceReference, DeviceTarget, HardwareDevice } from '../../contract/records';
import { Assembly } from '../../host/assembly';
import { Events } from '../events';
import { JSONConvert } from '../json-convert';
import { UploadAccess } from '../stream-access';
import { Wrappers } from '../wrappers';

const { DevicesExport, FirmwareExports } = Assembly.Exports;
const ANY_STICK: DeviceTarget = { commType: 'FTDI' };

function list<Entry>(depth: 0 | 1) {
  const convert = JSONConvert.array(JSONConvert.identity<Entry>);
  return Wrappers.any({ commType: 'USB' }, (token) => DevicesExport.DeviceList(token, depth), convert);
}

export const deviceCalls = {
  /** After each hot-plug change, what `getConnectedDevices` would answer. */
  subscribeDeviceList: Events.subscribeDeviceList,
  getConnectedHardware: () => list<HardwareDevice>(0),
  getConnectedDevices: () => list<DeviceReference>(1),

  getBLEDeviceList: (stick = ANY_STICK) => Wrappers.any(stick, DevicesExport.GetBLEDeviceList, JSONConvert.deviceList),

  flashFirmware: (device: DeviceTarget, firmware: Uint8Array) =>
    new UploadAccess(
      Wrappers.any(device, (token) => FirmwareExports.FlashFirmware(token, JSONConvert.fromByteArray(firmware))),
    ),

  /** Runs until it is cancelled. */
  listenHelloPackets: (stick: DeviceTarget | undefined, handler: (device: DeviceContext) => void) =>
    Wrappers.listening(stick ?? ANY_STICK, Events.subscribeHelloPackets, handler, DevicesExport.ListenHelloPackets),
};

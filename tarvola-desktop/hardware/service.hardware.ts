import type { DeviceConnection } from '#common/records/devices/connection';
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { MotionDataType } from '#common/records/enumerations/motion';
import type { DriverLogger } from '#desktop/hardwareInterop/host/settings';
import type { WindowSource } from '#desktop/hardwareInterop/transports/bluetooth/bridge-window';
import { CatchUtil } from '#desktop/support/catch.util';
import { ConvertHardware } from './conversion/convert.hardware';
import { RevertHardware } from './conversion/revert.hardware';
import type { DeviceIdentity } from './device-identity';
import { DeviceOrder } from './device-order';
import type { CallHandle, StatusHandler, Subscription } from './driver-call';
import { NativeBleServiceHardware } from './facade/native-ble-service.hardware';
import { ReadServiceHardware } from './facade/read-service.hardware';
import { ResetServiceHardware } from './facade/reset-service.hardware';
import { TerminalServiceHardware } from './facade/terminal-service.hardware';
import { WriteServiceHardware } from './facade/write-service.hardware';
import { type DriverSettings, InterfaceHardware } from './interface/interface.hardware';
import { PipeHardware } from './pipes/pipe.hardware';

/**
 * The entry of every device operation. Each one reverts the application's records for the driver, builds the driver
 * call, and has the conversion run that call into a pipe that stores and uploads its result. An operation whose name
 * ends in `Call` answers a handle with which it can be cancelled. Locking is the caller's business.
 */
export class ServiceHardware {
  static readonly read = ReadServiceHardware;
  static readonly write = WriteServiceHardware;
  static readonly reset = ResetServiceHardware;
  static readonly terminal = TerminalServiceHardware;
  static readonly nativeBle = NativeBleServiceHardware;

  /** Never fails: without a driver the application runs on without devices. */
  static set(settings: DriverSettings, getBleWindow?: WindowSource, logger?: DriverLogger): Promise<void> {
    return InterfaceHardware.set(settings, getBleWindow, logger).catch(CatchUtil.log());
  }

  /** What is left afterwards is the device's own to tell. */
  static async deleteData(connection: DeviceConnection): Promise<void> {
    const call = InterfaceHardware.deleteData(RevertHardware.connection(connection));
    await ConvertHardware.result(call, PipeHardware.empty());
    await DeviceOrder.doubt(connection);
  }

  static deleteDataCall(connection: DeviceConnection): CallHandle {
    const call = InterfaceHardware.deleteData(RevertHardware.connection(connection));
    return ConvertHardware.call(call, PipeHardware.empty());
  }

  static async connectedUsb(): Promise<DeviceIdentity[]> {
    return ConvertHardware.result(InterfaceHardware.connectedDevices(), PipeHardware.usbDevices());
  }

  static async connectedNativeBle(): Promise<DeviceIdentity[]> {
    return ConvertHardware.result(InterfaceHardware.connectedDevices(), PipeHardware.nativeBleDevices());
  }

  static async connectedUnsupported(): Promise<DeviceConnection[]> {
    return ConvertHardware.result(InterfaceHardware.connectedUnsupported(), PipeHardware.unsupportedDevices());
  }

  static async connectedBluetooth(stickId?: number): Promise<DeviceIdentity[]> {
    return ConvertHardware.result(InterfaceHardware.connectedBluetooth(stickId), PipeHardware.deviceInfos());
  }

  static onUsbConnect(on: (devices: DeviceIdentity[]) => void): Subscription {
    return InterfaceHardware.onDeviceConnect((devices) => on(PipeHardware.usbDevices()(devices)));
  }

  static onNativeBleConnect(on: (devices: DeviceIdentity[]) => void): Subscription {
    return InterfaceHardware.onDeviceConnect((devices) => on(PipeHardware.nativeBleDevices()(devices)));
  }

  static rfConnectDeviceCall(deviceId?: number, onStatus?: StatusHandler): CallHandle<DeviceConnection> {
    return ConvertHardware.call(InterfaceHardware.rfConnectDevice(deviceId), PipeHardware.read.device('UHF'), onStatus);
  }

  /** Listens until it is cancelled, which makes its result fail with "cancel". */
  static rfListenCall(stickId: number, onDevice: (device: DeviceIdentity) => void): CallHandle {
    const call = InterfaceHardware.rfListen(stickId, (deviceContext) =>
      onDevice(ConvertHardware.device({ deviceContext })),
    );
    return ConvertHardware.call(call, PipeHardware.empty());
  }

  static rfSetTimeout(seconds: number): void {
    InterfaceHardware.rfSetTimeout(seconds);
  }

  static motionMonitor(
    connection: DeviceConnection,
    type: MotionDataType,
    handler: (sample: LiveMotionSample) => void,
  ): CallHandle<LiveMotionSample[]> {
    return InterfaceHardware.motionMonitor(RevertHardware.connection(connection), type, handler);
  }
}

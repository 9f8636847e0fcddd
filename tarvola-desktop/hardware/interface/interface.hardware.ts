/*
 * Starts and configures the hardware driver and passes the calls of the device layer on to it. The
 * reading, writing, resetting, terminal and Bluetooth parts hang on the same class as static
 * members. set() loads the driver before it touches the driver's settings, and ends after a
 * settling time. The static state is the list of device-list handlers and the one driver
 * subscription that feeds them.
 */
import type { LiveMotionSample } from '#common/records/devices/device-data';
import type { DeviceContext, DeviceReference, DriverMotionType } from '#desktop/hardwareInterop/contract/records';
import { DriverCalls } from '#desktop/hardwareInterop/driver-calls';
import { init, rebindInteropHooks } from '#desktop/hardwareInterop/host/init';
import { DriverConfig, type DriverLogger, LoggerConfig } from '#desktop/hardwareInterop/host/settings';
import type { WindowSource } from '#desktop/hardwareInterop/transports/bluetooth/bridge-window';
import { setCustomHandleLogger } from '#desktop/hardwareInterop/transports/handle-log';
import type { ConnectionConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { CallHandle, Subscription } from '../driver-call';
import { monitorMotion } from './motion-monitor';
import { NativeBleInterfaceHardware } from './native-ble-interface.hardware';
import { ReadInterfaceHardware } from './read-interface.hardware';
import { ResetInterfaceHardware } from './reset-interface.hardware';
import { TerminalInterfaceHardware } from './terminal-interface.hardware';
import { WriteInterfaceHardware } from './write-interface.hardware';

export type DriverSettings = Pick<ConnectionConfig, 'downloadChunkInBlocks' | 'binDownloadChunkInBlocks'>;
type DeviceListHandler = (devices: DeviceReference[]) => void;

const SETTLING_TIME = 250;
const MAX_TIMEOUT = 120;

/** The one place where the device layer calls the driver. Nothing here stores or converts a result. */
export class InterfaceHardware {
  static readonly read = ReadInterfaceHardware;
  static readonly write = WriteInterfaceHardware;
  static readonly reset = ResetInterfaceHardware;
  static readonly terminal = TerminalInterfaceHardware;
  static readonly nativeBle = NativeBleInterfaceHardware;

  /**
   * The array is replaced on each change and never altered in place, so a handler can unsubscribe
   * while a device list is being handed round without making the loop skip another.
   */
  private static listHandlers: DeviceListHandler[] = [];
  private static unsubscribeList?: () => void;

  static async set(settings: DriverSettings, getBleWindow?: WindowSource, givenLogger?: DriverLogger): Promise<void> {
    const isProduction = Lib.appType === 'prod';
    // A logger that is passed in wins. Otherwise production gets none, which also turns the
    // driver's logging off below, and other app types write to the app's log.
    const logger = givenLogger ?? (isProduction ? undefined : (text: string) => LogUtil.do(`[Interop] ${text}`));
    await init(undefined, logger, getBleWindow);
    setCustomHandleLogger((text) => LogUtil.do(text));

    const mapped = DriverConfig.mapMemory({ Memory: { initial: 32, maximum: 265 }, env: null });
    // The wait starts right after the memory is mapped and runs while the settings below are
    // applied. It is awaited at the end, so set() takes no longer than needed but never ends
    // before the wait is over.
    const settled = TimeUtil.wait(SETTLING_TIME);
    // The library defaults are given only if the mapping reports that it did not take place.
    if (!mapped) DriverConfig.setLibraryDefaults({ isUser: true, standAlone: false }, null, false);

    // The main switch depends on whether there is a logger. The detailed logs stay off, except the
    // one for native Bluetooth, which is on outside production.
    LoggerConfig.enabled(logger !== undefined);
    LoggerConfig.enableDriverLog(false);
    LoggerConfig.enablePerformanceLog(false);
    LoggerConfig.enableHandleLog(false);
    LoggerConfig.enableTraceLog(false);
    LoggerConfig.enableNativeBleLog(!isProduction);
    DriverConfig.binDownloadBlockAmount(settings.binDownloadChunkInBlocks);
    DriverConfig.serializedDownloadBlockAmount(settings.downloadChunkInBlocks);
    DriverConfig.setMaxTimeout(MAX_TIMEOUT);
    await settled;
  }

  static resetHardwareHandles(): Promise<void> {
    return rebindInteropHooks();
  }

  static connectedDevices() {
    return DriverCalls.Devices.getConnectedDevices();
  }

  static connectedUnsupported() {
    return DriverCalls.Devices.getConnectedHardware();
  }

  static connectedBluetooth(stickId?: number) {
    // Compares with undefined rather than testing for truth, so a stick with the id 0 would still
    // be passed on.
    return DriverCalls.Devices.getBLEDeviceList(stickId === undefined ? undefined : { deviceID: stickId });
  }

  /** All handlers share one subscription with the driver. */
  static onDeviceConnect(handler: DeviceListHandler): Subscription {
    // The handler is added before the driver is asked, so it does not miss a list that is
    // delivered during the subscription itself.
    InterfaceHardware.listHandlers = [...InterfaceHardware.listHandlers, handler];
    // Only the first handler subscribes. One that joins later is not called here with the current
    // devices; it hears of them with the next list.
    InterfaceHardware.unsubscribeList ??= DriverCalls.Devices.subscribeDeviceList((devices) => {
      for (const listHandler of InterfaceHardware.listHandlers) listHandler(devices);
    });
    return {
      unsubscribe() {
        // Handlers are told apart by identity: a function that was registered twice is taken out
        // entirely by one unsubscribe.
        InterfaceHardware.listHandlers = InterfaceHardware.listHandlers.filter((other) => other !== handler);
        if (InterfaceHardware.listHandlers.length > 0) return;
        InterfaceHardware.unsubscribeList?.();
        // Must be cleared, or the ??= above would keep the ended subscription and a later handler
        // would never be called.
        InterfaceHardware.unsubscribeList = undefined;
      },
    };
  }

  static rfSetTimeout(seconds: number): void {
    // Names no device: the time applies to the driver's radio connections in general, so set it
    // before the call that it is meant for.
    DriverConfig.rfConnectTimeout(seconds);
  }

  /** Without an id, whichever device wakes up first answers. */
  @LogUtil.on
  static rfConnectDevice(deviceId?: number) {
    // There is no separate connecting step: reading the telemetry over UHF is what makes contact
    // with the device.
    return DriverCalls.Parameter.readDeviceTelemetry({ commType: 'UHF', deviceID: deviceId });
  }

  static rfListen(stickId: number, handler: (device: DeviceContext) => void) {
    return DriverCalls.Devices.listenHelloPackets({ commType: 'FTDI', deviceID: stickId }, handler);
  }

  @LogUtil.on
  static deleteData({ deviceContext }: DeviceReference) {
    return DriverCalls.Data.deleteAllCollarData(deviceContext);
  }

  @LogUtil.on
  static motionMonitor(
    { deviceContext }: DeviceReference,
    type: DriverMotionType,
    handler: (sample: LiveMotionSample) => void,
  ): CallHandle<LiveMotionSample[]> {
    // The driver's samples pass through monitorMotion, which hands on one in sixteen. The
    // monitoring runs until the caller cancels the returned handle; its result then holds the
    // samples that the handler was given.
    return monitorMotion((onSample) => DriverCalls.Data.dataMonitor(deviceContext, type, onSample), handler);
  }
}

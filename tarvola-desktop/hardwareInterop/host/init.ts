/*
 * Joins the transports to the driver module and sets the module's first options. Calls from the
 * module run through Assembly.Imports into the callbacks here, which turn JSON and base64 text
 * into records and bytes for the transport and back. In the other direction, a device change
 * reported by a transport is passed to the module. The order in init is fixed: callbacks first,
 * then loading and linking, then InitModule, then the settings.
 */
import { errorMessage } from '#desktop/support/failures/failure-text';
import { Events } from '../calls/events';
import { JSONConvert } from '../calls/json-convert';
import type { Imports } from '../contract/driver-module';
import type { HardwareDevice } from '../contract/records';
import { BleHandle } from '../transports/bluetooth/ble-handle';
import type { WindowSource } from '../transports/bluetooth/bridge-window';
import { Handle } from '../transports/handle';
import { customLog } from '../transports/handle-log';
import type { Dispatcher } from '../transports/transport';
import { Assembly, linkAssembly } from './assembly';
import { handles } from './handles';
import { loadModule } from './load-module';
import { type DriverLogger, LoggerConfig, DriverConfig } from './settings';

const { identity, serialize, byteArray, fromByteArray } = JSONConvert;
const record = identity<HardwareDevice>;

function callbacks(handle: Dispatcher, ble: BleHandle): Partial<Imports> {
  return {
    OpenDevice: async (device) => handle.openDevice(record(device)),
    CloseDevice: (device) => handle.closeDevice(record(device)),
    SendData: async (device, data) => handle.sendData(record(device), byteArray(data)),
    async ReceiveData(device, count, timeout) {
      const bytes = await handle.readData(record(device), count, timeout);
      if (!bytes) throw new Error('The device is not open');
      return fromByteArray(bytes);
    },
    NotifyEvent: Events.NotifyEvent,
    GetFoundBleDevices: () => serialize(ble.getDevices()),
    async ConnectBleDevice(collarId) {
      const device = await ble.connect(collarId);
      return device ? serialize(device) : null;
    },
    DisconnectBleDevice: (collarId) => ble.disconnect(collarId),
    ...(handle.getDevices && { GetConnectedDevices: async () => serialize(await handle.getDevices?.()) }),
  };
}

async function announceChange(): Promise<void> {
  try {
    // Awaited inside the try, so a rejection is logged here like a throw and does not reach the
    // transport that reported the change.
    await Assembly.Internals.OnHardwareDeviceChanged();
  } catch (error) {
    customLog(`[driver] device change error: ${errorMessage(error)}`);
  }
}

/** Starts the transports and the driver module. When this fails the application runs on, without devices. */
export async function init(dispatcher?: Dispatcher, logger?: DriverLogger, getBleWindow?: WindowSource): Promise<void> {
  // Made once per process: a later init keeps this handle and ignores its own getBleWindow, while
  // DriverHandle is replaced each time.
  const ble = (handles.ble ??= new BleHandle(getBleWindow));
  const handle = (handles.DriverHandle = dispatcher ?? new Handle(ble));
  // Fills the existing table, so a callback not supplied, such as GetConnectedDevices for a
  // dispatcher without getDevices, keeps its previous entry.
  Object.assign(Assembly.Imports, callbacks(handle, ble));
  handle.setEventHandler?.(announceChange);
  ble.setOnConnectHandler(announceChange);
  LoggerConfig.setLogger(logger);

  linkAssembly(await loadModule(Assembly.Imports)).Internals.InitModule();

  // Has to follow the linking; made earlier, these settings would end in the defaults.
  DriverConfig.rfConnectTimeout(30);
  LoggerConfig.enabled(false);
  LoggerConfig.enableDriverLog(false);
  LoggerConfig.enableTraceLog(false);
  LoggerConfig.enablePerformanceLog(false);
  LoggerConfig.logCap_RxTx(50);
}

export async function rebindInteropHooks(): Promise<void> {
  await Assembly.Internals.RestartHardwareDrivers();
}

/*
 * Adapts `BleBridge` to the `Transport` contract. Calls translate the hardware record into the
 * bridge's device context, delegate, and translate listed devices back. The plain open, send and
 * read methods turn a rejection into a logged fallback value, while their underscored counterparts
 * for sending and reading pass it on. The state, such as links and the device list, lives in the
 * one bridge that each handle creates.
 */
import { errorMessage } from '#desktop/support/failures/failure-text';
import type { DeviceContext, HardwareDevice } from '../../contract/records';
import { Log } from '../handle-log';
import type { Transport } from '../transport';
import { COLLAR_CLASS } from './address';
import { BleBridge } from './ble-bridge';
import type { WindowSource } from './bridge-window';

type CollarId = number | string;

/**
 * The two mappings mirror each other: product 7 of vendor 3 becomes device 7 with category
 * [COLLAR_CLASS, 3], and `toHardwareDevice` takes the vendor back from index 1.
 */
function fromHardwareDevice({ productID, vendorID, commType }: HardwareDevice): DeviceContext {
  return { deviceID: productID, category: [COLLAR_CLASS, vendorID], commType };
}

/**
 * The default applies only where `commType` is undefined.
 */
function toHardwareDevice({ deviceID, category, commType = 'nBLE' }: DeviceContext): HardwareDevice {
  return { productID: deviceID, vendorID: category[1], commType, serialNumber: '', productType: 'OrbethCollar' };
}

/**
 * Builds a handler for `catch`: it prints the failure under the operation's name and resolves the
 * call with the fallback.
 */
function logged<Value>(operation: keyof Transport, fallback: Value): (failure: unknown) => Value {
  return (failure) => {
    console.log(`[bleHandle] ${operation} ${errorMessage(failure)}`);
    return fallback;
  };
}

/** The transport for devices on the computer's own Bluetooth adapter. Only the `_` methods let a failure through. */
export class BleHandle implements Transport {
  private readonly bridge: BleBridge;

  constructor(getWindow?: WindowSource) {
    this.bridge = new BleBridge(getWindow);
  }

  @Log
  openDevice(device: HardwareDevice, timeout?: number): Promise<boolean> {
    // An invalid device ends up here too, because the async `connect` rejects instead of throwing.
    return this.bridge.connect(fromHardwareDevice(device), timeout).catch(logged('openDevice', false));
  }

  /** Connecting is slow, so the link stays until `disconnect`. */
  @Log
  closeDevice(_device: HardwareDevice): boolean {
    return true;
  }

  @Log
  getDevices(): HardwareDevice[] {
    return this.bridge.getDevices().map(toHardwareDevice);
  }

  /**
   * A failure gives 0; a success gives the length of `data`.
   */
  @Log
  sendData(device: HardwareDevice, data: Uint8Array, timeout?: number): Promise<number> {
    return this.bridge.sendData(fromHardwareDevice(device), data, timeout).catch(logged('sendData', 0));
  }

  @Log
  _sendData(device: HardwareDevice, data: Uint8Array, timeout?: number): Promise<number> {
    return this.bridge.sendData(fromHardwareDevice(device), data, timeout);
  }

  /**
   * A failure gives an empty array, so a caller who needs the reason has to use `_readData`.
   */
  @Log
  readData(device: HardwareDevice, amount: number, timeout?: number): Promise<Uint8Array> {
    return this.bridge
      .readData(fromHardwareDevice(device), amount, timeout)
      .catch(logged('readData', new Uint8Array()));
  }

  @Log
  _readData(device: HardwareDevice, amount: number, timeout?: number): Promise<Uint8Array> {
    return this.bridge.readData(fromHardwareDevice(device), amount, timeout);
  }

  /**
   * Unlike the fallbacks above, this one drops the failure without logging it.
   */
  connect(collarId: CollarId): Promise<HardwareDevice | undefined> {
    return this._connect(collarId).catch(() => undefined);
  }

  async _connect(collarId: CollarId): Promise<HardwareDevice> {
    // Only devices listed at this moment are found. Ids may come as text, so "42" matches device
    // 42.
    const device = this.bridge.getDevices().find(({ deviceID }) => deviceID === Number(collarId));
    if (!device) throw '_connect: not found';
    await this.bridge.connect(device);
    return toHardwareDevice(device);
  }

  /**
   * Waits without a limit until the collar is listed, then connects with the default time limit.
   */
  @Log
  waitForConnect(collarId: CollarId): Promise<boolean> {
    return this.bridge.waitForConnect(collarId);
  }

  @Log
  disconnect(collarId: CollarId): void {
    this.bridge.disconnect(collarId);
  }

  @Log
  startScan(): Promise<void> {
    return this.bridge.startScan();
  }

  @Log
  stopScan(): void {
    this.bridge.stopScan();
  }

  @Log
  getAvailability(): boolean {
    return this.bridge.getAvailability();
  }

  isNativeBleOn(): boolean {
    return this.bridge.isNativeBleOn();
  }

  @Log
  setOnConnectHandler(handler: () => unknown): () => void {
    return this.bridge.setOnConnectHandle(handler);
  }

  @Log
  setOnAvailabilityHandle(handler: (isAvailable: boolean) => unknown): () => void {
    return this.bridge.setOnAvailabilityHandle(handler);
  }

  setOnNativeBleTurned(handler: (isOn: boolean) => unknown): () => void {
    return this.bridge.setOnNativeBleTurned(handler);
  }
}

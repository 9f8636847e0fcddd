import type { HardwareDevice } from '../contract/records';

export type HotPlugHandler = () => Promise<void>;

export const QUILLMARK_VENDOR_ID = 0x274e;
export const VENDOR_IDS: readonly number[] = [QUILLMARK_VENDOR_ID, 0x0403];
export const BLUETOOTH_STICK_PRODUCT_ID = 0xc020;
export const RADIO_STICK_PRODUCT_ID = 0xc000;
export const STICK_PRODUCT_IDS: readonly number[] = [BLUETOOTH_STICK_PRODUCT_ID, RADIO_STICK_PRODUCT_ID];

/** Moves bytes to and from devices. Ordinary failures are answered with false, 0 or no bytes. */
export interface Transport {
  /** True when this call opened the device. */
  openDevice(device: HardwareDevice): Promise<boolean>;
  /** True when the device was open; the close may complete later. */
  closeDevice(device: HardwareDevice): boolean;
  /** The number of bytes written. */
  sendData(device: HardwareDevice, data: Uint8Array): Promise<number>;
  /** No bytes when none came in time, and nothing at all when the device is not open. */
  readData(device: HardwareDevice, amount: number, timeout: number): Promise<Uint8Array | undefined>;
}

export interface CableTransport extends Transport {
  getDevices(): Promise<HardwareDevice[]>;
}

export interface UsbTransport extends CableTransport {
  /** Answers the function that removes the handler. */
  setEventHandler(handler: HotPlugHandler): () => void;
}

/** What serves the driver module's callbacks. */
export type Dispatcher = Transport & Partial<UsbTransport>;

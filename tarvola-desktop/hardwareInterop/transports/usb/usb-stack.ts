// The part of the `usb` package that the transports use.
import { loadNativeLibrary } from '../native-library';

export type UsbError = Error & { errno?: number };
export type Done = (error?: UsbError) => void;

export interface UsbTransfer {
  submit(buffer: Buffer): unknown;
  cancel(): unknown;
}

export interface UsbEndpoint {
  direction: 'in' | 'out';
  transferType: number;
  descriptor: { wMaxPacketSize: number };
  clearHalt(done: Done): void;
  makeTransfer(
    timeout: number,
    done: (error: UsbError | undefined, buffer: Buffer, length: number) => void,
  ): UsbTransfer;
}

export interface UsbInterface {
  interfaceNumber: number;
  endpoints: UsbEndpoint[];
  claim(): void;
  releaseAsync(): Promise<void>;
  isKernelDriverActive(): boolean;
  detachKernelDriver(): void;
}

export interface UsbConfiguration {
  bConfigurationValue: number;
  bNumInterfaces: number;
}

export interface UsbDevice {
  deviceDescriptor: { idVendor: number; idProduct: number };
  deviceAddress: number;
  /** Of control requests, in milliseconds. */
  timeout: number;
  readonly configDescriptor: UsbConfiguration | undefined;
  readonly allConfigDescriptors: UsbConfiguration[];
  /** Those of the active configuration, while the device is open. */
  readonly interfaces: UsbInterface[] | undefined;
  open(): void;
  /** Throws while a transfer is in flight. */
  close(): void;
  setConfiguration(value: number, done: Done): void;
  getStringDescriptor(index: number, done: (error?: UsbError, text?: string) => void): void;
}

/** Where libusb has no hot-plug support, the package polls and raises the same events. */
export interface UsbStack {
  INIT_ERROR?: number;
  getDeviceList(): UsbDevice[];
  on(event: 'attach' | 'detach', listener: (device: UsbDevice) => void): unknown;
  off(event: 'attach' | 'detach', listener: (device: UsbDevice) => void): unknown;
}

export const BULK = 2;
export const TRANSFER_TIMED_OUT = 2;

export function loadUsbStack(): UsbStack | undefined {
  const stack = loadNativeLibrary<{ usb: UsbStack }>('usb', 'The USB library could not be loaded.')?.usb;
  // The package has warned by itself that libusb did not start.
  return stack?.INIT_ERROR ? undefined : stack;
}

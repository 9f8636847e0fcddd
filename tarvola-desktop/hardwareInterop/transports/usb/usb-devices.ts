import type { HardwareDevice } from '../../contract/records';
import { STICK_PRODUCT_IDS, VENDOR_IDS } from '../transport';
import type { UsbDevice, UsbStack } from './usb-stack';

export interface ListedUsbDevice {
  device: UsbDevice;
  /** As the device gave it. */
  serialNumber?: string;
}

export interface UsbListing {
  open: ListedUsbDevice[];
  closed: ListedUsbDevice[];
}

export function getQuillmarkDevices(stack?: UsbStack): UsbDevice[] {
  return stack?.getDeviceList().filter(({ deviceDescriptor }) => VENDOR_IDS.includes(deviceDescriptor.idVendor)) ?? [];
}

/** Without the sticks, which the FTDI transport serves. */
export function getQuillmarkUsbDevices(stack?: UsbStack): UsbDevice[] {
  return getQuillmarkDevices(stack).filter(
    ({ deviceDescriptor }) => !STICK_PRODUCT_IDS.includes(deviceDescriptor.idProduct),
  );
}

export function trimSerialNumber(text?: string): string | undefined {
  return text ? (text.replace(/^0+/, '') || '0').replace(/[ \0]+$/, '') : undefined;
}

export const modelKey = ({ deviceDescriptor }: UsbDevice) =>
  `${deviceDescriptor.idVendor}:${deviceDescriptor.idProduct}`;
export const usbDeviceKey = (device: UsbDevice) => `${modelKey(device)}:${device.deviceAddress}`;
export const isSameUsbDevice = (one: UsbDevice, other: UsbDevice) => usbDeviceKey(one) === usbDeviceKey(other);

export function toHardwareDevice({ device, serialNumber }: ListedUsbDevice): HardwareDevice {
  const { idVendor: vendorID, idProduct: productID } = device.deviceDescriptor;
  return { commType: 'USB', vendorID, productID, serialNumber: trimSerialNumber(serialNumber) };
}

export const toHardwareDevices = ({ open, closed }: UsbListing) => [...open, ...closed].map(toHardwareDevice);

export function isSameDevice(record: HardwareDevice, listed: ListedUsbDevice): boolean {
  const { vendorID, productID, serialNumber } = toHardwareDevice(listed);
  // A module may write a missing serial number as null.
  return (
    record.vendorID === vendorID &&
    record.productID === productID &&
    (record.serialNumber ?? undefined) === serialNumber
  );
}

/** The devices that a transport holds open. */
export class OpenedUsbDevices {
  private entries: ListedUsbDevice[] = [];

  add(entry: ListedUsbDevice): void {
    this.entries.push(entry);
  }

  named(record: HardwareDevice): ListedUsbDevice | undefined {
    return this.entries.find((entry) => isSameDevice(record, entry));
  }

  entryOf(device: UsbDevice): ListedUsbDevice | undefined {
    return this.entries.find((entry) => isSameUsbDevice(entry.device, device));
  }

  remove(device: UsbDevice): void {
    this.removeWhere((entry) => isSameUsbDevice(entry.device, device));
  }

  keepAttached(attached: UsbDevice[]): void {
    this.removeWhere((entry) => !attached.some((device) => isSameUsbDevice(entry.device, device)));
  }

  removeWhere(isGone: (entry: ListedUsbDevice) => boolean): void {
    this.entries = this.entries.filter((entry) => !isGone(entry));
  }
}

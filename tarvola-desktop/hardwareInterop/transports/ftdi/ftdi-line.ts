import type { HardwareDevice } from '../../contract/records';
import { BLUETOOTH_STICK_PRODUCT_ID, VENDOR_IDS } from '../transport';
import { type FtdiDevice, type FtdiInfo, PURGE_RX } from './ftdi-library';

export const DEAD_HANDLE = 'FT_NOT_SUPPORTED';

/** For the direction that a transfer does not use. */
const IDLE_TIMEOUT = 1000;
const WRITE_TIMEOUT_PER_BYTE = 3;

export interface OpenedFtdiDevice {
  handle: FtdiDevice;
  info: FtdiInfo;
}

export function toHardwareDevices(infos: FtdiInfo[], serialOf = (text: string) => text): HardwareDevice[] {
  return infos
    .filter(({ usb_vid }) => VENDOR_IDS.includes(usb_vid))
    .map((info) => ({
      commType: 'FTDI',
      vendorID: info.usb_vid,
      productID: info.usb_pid,
      serialNumber: serialOf(info.serial_number),
    }));
}

export function isSameModel({ vendorID, productID }: HardwareDevice, { usb_vid, usb_pid }: FtdiInfo): boolean {
  return vendorID === usb_vid && productID === usb_pid;
}

export async function closeQuietly(handle: FtdiDevice): Promise<void> {
  try {
    await handle.close();
  } catch {
    // The device is usually gone by then, and there is nothing else to try.
  }
}

/** A handle that cannot be set up is closed again, or the stick would stay busy. */
export async function setUpLine(handle: FtdiDevice, productId: number): Promise<void> {
  try {
    handle.purge(PURGE_RX);
    handle.setBaudRate(productId === BLUETOOTH_STICK_PRODUCT_ID ? 750_000 : 115_200);
  } catch (error) {
    await closeQuietly(handle);
    throw error;
  }
}

export async function write(handle: FtdiDevice, data: Uint8Array): Promise<number> {
  handle.setTimeouts(IDLE_TIMEOUT, WRITE_TIMEOUT_PER_BYTE * data.length);
  return handle.write(data);
}

export async function read(handle: FtdiDevice, amount: number, timeout: number): Promise<Uint8Array> {
  handle.setTimeouts(timeout, IDLE_TIMEOUT);
  return handle.read(amount);
}

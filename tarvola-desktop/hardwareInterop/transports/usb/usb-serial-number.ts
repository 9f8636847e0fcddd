import { errorMessage } from '#desktop/support/failures/failure-text';
import { customLog } from '../handle-log';
import {
  briefly,
  bulkEndpoint,
  clearHalt,
  firstInterface,
  requestSerialNumber,
  SERIAL_TIMEOUT_TEXT,
  transfer,
} from './usb-requests';
import type { UsbDevice } from './usb-stack';

const RECOVERY_READ = { bytes: 512, timeout: 100 };

export const report = (what: string, error: unknown) => customLog(`[usbHandle] ${what}: ${errorMessage(error)}`);

export function tryClose(device: UsbDevice): void {
  try {
    device.close();
  } catch (error) {
    report('device.close error', error);
  }
}

async function request(device: UsbDevice): Promise<string | undefined> {
  try {
    return await requestSerialNumber(device);
  } catch (error) {
    if (error !== SERIAL_TIMEOUT_TEXT) report('readSerialNumber error', error);
    throw error;
  }
}

/** A device whose last exchange was cut off stalls every request until its endpoints are cleared. */
async function recoverStalledDevice(device: UsbDevice): Promise<void> {
  const usbInterface = firstInterface(device);
  if (!usbInterface) return;
  usbInterface.claim();
  try {
    const input = bulkEndpoint(device, 'in');
    if (input) {
      await clearHalt(input);
      await briefly(transfer(input, Buffer.alloc(RECOVERY_READ.bytes), RECOVERY_READ.timeout));
    }
    const output = bulkEndpoint(device, 'out');
    if (output) await clearHalt(output);
  } finally {
    await briefly(usbInterface.releaseAsync());
  }
}

/** Opens the device for as long as it takes. */
export async function readSerialNumber(device: UsbDevice): Promise<string | undefined> {
  device.open();
  try {
    return await request(device);
  } catch (error) {
    if (errorMessage(error) !== 'LIBUSB_TRANSFER_STALL') throw error;
    await recoverStalledDevice(device).catch((failure) => report('recovery error', failure));
    return await request(device);
  } finally {
    tryClose(device);
  }
}

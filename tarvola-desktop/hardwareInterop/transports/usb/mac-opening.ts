import { errorMessage } from '#desktop/support/failures/failure-text';
import { TimeUtil } from '#desktop/support/time.util';
import { customLog } from '../handle-log';
import { bulkEndpoint, completion, firstInterface } from './usb-requests';
import type { UsbDevice, UsbEndpoint, UsbInterface } from './usb-stack';

const endpointReadyPollAttempts = 10;
const endpointReadyPollDelayMs = 50;

export const report = (what: string, error: unknown) => customLog(`[usbHandleMac] ${what}: ${errorMessage(error)}`);

/** Runs a step, and answers whether it worked. A failure is reported only under a given name. */
export function attempt(step: () => void, what?: string): boolean {
  try {
    step();
    return true;
  } catch (error) {
    if (what) report(what, error);
    return false;
  }
}

export function endpoint(device: UsbDevice, direction: UsbEndpoint['direction']): UsbEndpoint | undefined {
  return (
    bulkEndpoint(device, direction) ?? firstInterface(device)?.endpoints.find((other) => other.direction === direction)
  );
}

/** macOS leaves a device for which it has no driver unconfigured. */
async function resolveUsbInterface(device: UsbDevice): Promise<UsbInterface | undefined> {
  if (firstInterface(device)) return firstInterface(device);
  const wanted = device.allConfigDescriptors.find(({ bNumInterfaces }) => bNumInterfaces > 0)?.bConfigurationValue;
  if (wanted === undefined) return undefined;
  if (wanted !== device.configDescriptor?.bConfigurationValue) {
    const error = await completion((done) => device.setConfiguration(wanted, done));
    if (error) return undefined;
  }
  return firstInterface(device);
}

async function waitForEndpointsReady(device: UsbDevice): Promise<boolean> {
  const isReady = () => Boolean(endpoint(device, 'in') && endpoint(device, 'out'));
  for (let check = 0; check < endpointReadyPollAttempts && !isReady(); check++) {
    await TimeUtil.wait(endpointReadyPollDelayMs);
  }
  return isReady();
}

/** Makes a device ready for transfers. After a failure the caller closes it. */
export async function openAndClaim(device: UsbDevice): Promise<boolean> {
  if (!attempt(() => device.open(), 'device.open error')) return false;
  const usbInterface = await resolveUsbInterface(device);
  if (!usbInterface) return false;
  attempt(() => usbInterface.isKernelDriverActive() && usbInterface.detachKernelDriver());
  return attempt(() => usbInterface.claim(), 'Failed to claim interface') && waitForEndpointsReady(device);
}

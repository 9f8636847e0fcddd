import { errorMessage } from '#desktop/support/failures/failure-text';
import { within } from '#desktop/support/waiting';
import {
  BULK,
  type Done,
  TRANSFER_TIMED_OUT,
  type UsbDevice,
  type UsbEndpoint,
  type UsbError,
  type UsbTransfer,
} from './usb-stack';

export const SEND_TIMEOUT = 500;
export const SERIAL_TIMEOUT_TEXT = 'Timeout reading serial number';

const SERIAL_DESCRIPTOR = 3;
const SERIAL_TIMEOUT = 500;
const STEP_TIMEOUT = 200;
/** A device cannot be closed with a request in flight, so the stack has to give up a little before we do. */
const STACK_LEAD = 20;

/** A transfer that failed can still have moved some bytes. */
export interface TransferOutcome {
  error?: unknown;
  bytes: Buffer;
}

export const firstInterface = (device: UsbDevice) =>
  device.interfaces?.find(({ interfaceNumber }) => interfaceNumber === 0);

export function bulkEndpoint(device: UsbDevice, direction: UsbEndpoint['direction']): UsbEndpoint | undefined {
  return firstInterface(device)?.endpoints.find(
    (point) => point.direction === direction && point.transferType === BULK,
  );
}

export function isTransferTimeout(error: unknown): boolean {
  return (
    Reflect.get(Object(error), 'errno') === TRANSFER_TIMED_OUT || errorMessage(error) === 'LIBUSB_TRANSFER_TIMED_OUT'
  );
}

/** Sends the buffer or fills it, by the endpoint's direction. */
export function transfer(
  endpoint: UsbEndpoint,
  buffer: Buffer,
  timeout: number,
  inFlight?: Set<UsbTransfer>,
): Promise<TransferOutcome> {
  return new Promise<TransferOutcome>((resolve) => {
    const started = endpoint.makeTransfer(timeout, (error, _buffer, length) => {
      inFlight?.delete(started);
      resolve({ error, bytes: buffer.subarray(0, length ?? 0) });
    });
    started.submit(buffer);
    inFlight?.add(started);
  }).catch((error: unknown) => ({ error, bytes: Buffer.alloc(0) }));
}

export function requestSerialNumber(device: UsbDevice): Promise<string | undefined> {
  device.timeout = SERIAL_TIMEOUT - STACK_LEAD;
  const request = new Promise<string | undefined>((resolve, reject) => {
    device.getStringDescriptor(SERIAL_DESCRIPTOR, (error, text) => {
      if (!error) resolve(text);
      else reject(isTransferTimeout(error) ? SERIAL_TIMEOUT_TEXT : error);
    });
  });
  return within(SERIAL_TIMEOUT, request, SERIAL_TIMEOUT_TEXT);
}

/** Waits for a step of a recovery, but not for long and whatever its outcome. */
export async function briefly(step: Promise<unknown>): Promise<void> {
  await within(STEP_TIMEOUT, step).catch(() => undefined);
}

/** A request that cannot even be made throws at once. */
export function completion(request: (done: Done) => void): Promise<UsbError | undefined> {
  const { promise, resolve } = Promise.withResolvers<UsbError | undefined>();
  request(resolve);
  return promise;
}

export const clearHalt = (endpoint: UsbEndpoint) => briefly(completion((done) => endpoint.clearHalt(done)));

import { clamp } from '#common/clamp';
import { errorMessage, failureField } from '#desktop/support/failures/failure-text';
import { Lock } from '#desktop/support/waiting';
import type { HardwareDevice } from '../../contract/records';
import { customLog, Log, trace } from '../handle-log';
import type { HotPlugHandler, UsbTransport } from '../transport';
import { watchHotPlug } from './mac-hot-plug';
import { attempt, endpoint, openAndClaim, report } from './mac-opening';
import {
  getQuillmarkUsbDevices,
  isSameDevice,
  type ListedUsbDevice,
  OpenedUsbDevices,
  toHardwareDevices,
  usbDeviceKey,
  type UsbListing,
} from './usb-devices';
import {
  clearHalt,
  isTransferTimeout,
  requestSerialNumber,
  SEND_TIMEOUT,
  transfer,
  type TransferOutcome,
} from './usb-requests';
import { loadUsbStack, type UsbDevice, type UsbEndpoint, type UsbTransfer } from './usb-stack';

const BUDGET = { longest: 600_000, unstated: 120_000, perTransfer: 10_000 };
const DRAIN = { bytes: 4096, timeout: 100, longest: 3000 };
const MAX_TRANSFER_LENGTH = 65_536;
const DEFAULT_PACKET_SIZE = 64;
const DEVICE_GONE = /NO_DEVICE|NOT_FOUND|disconnected/;

const traceRead = (line: string) => trace(`[UsbHandleMac] readData ${line}`);

/** The USB transport on macOS. A read answers exactly the amount asked for or nothing; other bytes wait for the next. */
export class UsbHandleMac implements UsbTransport {
  private readonly openedUsbDevices = new OpenedUsbDevices();
  private readonly opening = new Set<UsbDevice>();
  /** By device key: the pieces received and not yet handed out. */
  private readonly pendingReadBuffers = new Map<string, Buffer[]>();
  private readonly activeInTransfers = new Set<UsbTransfer>();
  private readonly getDevicesLock = new Lock();

  constructor(private readonly stack = loadUsbStack()) {}

  @Log
  getDevices(): Promise<HardwareDevice[]> {
    return this.getDevicesLock.run(async () => toHardwareDevices(await this.getUsbDevices()));
  }

  @Log
  async openDevice(record: HardwareDevice): Promise<boolean> {
    const entry = (await this.getUsbDevices()).closed.find((listed) => isSameDevice(record, listed));
    if (!entry || this.isHeld(entry.device)) return false;
    const { device } = entry;
    this.opening.add(device);
    const isOpen = await openAndClaim(device).catch(() => false);
    this.opening.delete(device);
    if (!isOpen) {
      attempt(() => device.close());
      return false;
    }
    this.openedUsbDevices.removeWhere((older) => isSameDevice(record, older));
    this.openedUsbDevices.add(entry);
    this.pendingReadBuffers.delete(usbDeviceKey(device));
    await this.unstuckDevice(record, device).catch(() => undefined);
    // What did not fill a unit of the drain is just as stale.
    this.pendingReadBuffers.delete(usbDeviceKey(device));
    return true;
  }

  @Log
  closeDevice(record: HardwareDevice): boolean {
    const entry = this.openedUsbDevices.named(record);
    if (entry) this.drop(entry.device);
    return entry !== undefined;
  }

  @Log
  async sendData(record: HardwareDevice, data: Uint8Array): Promise<number> {
    const device = this.openedUsbDevices.named(record)?.device;
    const output = device && endpoint(device, 'out');
    if (!output) return 0;
    const { error, bytes } = await transfer(output, Buffer.from(data), SEND_TIMEOUT);
    if (!error) return bytes.length;
    report('sendData error', error);
    this.handlePossibleDisconnect(device, error);
    return 0;
  }

  @Log
  async readData(
    record: HardwareDevice,
    amount: number,
    timeout: number,
    hideTimeoutError = false,
  ): Promise<Uint8Array | undefined> {
    const device = this.openedUsbDevices.named(record)?.device;
    if (!device) return undefined;
    const input = endpoint(device, 'in');
    if (!input) return new Uint8Array();

    const pieces = this.pendingReadBuffers.get(usbDeviceKey(device)) ?? [];
    this.pendingReadBuffers.set(usbDeviceKey(device), pieces);
    const error = await this.collect(input, pieces, amount, timeout);
    if (error) {
      if (!(hideTimeoutError && isTransferTimeout(error))) report('readData error', error);
      this.handlePossibleDisconnect(device, error);
    }

    const pending = Buffer.concat(pieces.splice(0));
    const taken = pending.length >= amount ? amount : 0;
    pieces.push(Buffer.from(pending.subarray(taken)));
    return pending.subarray(0, taken);
  }

  @Log
  setEventHandler(handler: HotPlugHandler): () => void {
    return this.stack ? watchHotPlug(this.stack, handler) : () => undefined;
  }

  abortInFlightReads(): void {
    for (const active of this.activeInTransfers) attempt(() => active.cancel());
  }

  private async getUsbDevices(): Promise<UsbListing> {
    const attached = getQuillmarkUsbDevices(this.stack);
    this.openedUsbDevices.keepAttached(attached);
    const open = attached.flatMap((device) => this.openedUsbDevices.entryOf(device) ?? []);
    const others = attached.filter((device) => !this.openedUsbDevices.entryOf(device));
    const reads = await Promise.allSettled(others.map((device) => this.addSerialNumber(device)));
    return { open, closed: reads.flatMap((read) => (read.status === 'fulfilled' ? [read.value] : [])) };
  }

  private async addSerialNumber(device: UsbDevice): Promise<ListedUsbDevice> {
    if (!this.isHeld(device)) device.open();
    try {
      return { device, serialNumber: await requestSerialNumber(device) };
    } finally {
      // An open that overlaps this listing uses the same handle, and must not lose it.
      if (!this.isHeld(device)) attempt(() => device.close());
    }
  }

  private isHeld(device: UsbDevice): boolean {
    return this.opening.has(device) || this.openedUsbDevices.entryOf(device) !== undefined;
  }

  /** Discards what the device still had to say from an earlier connection. */
  private async unstuckDevice(record: HardwareDevice, device: UsbDevice): Promise<void> {
    for (const halted of [endpoint(device, 'in'), endpoint(device, 'out')]) {
      if (halted) await clearHalt(halted);
    }
    const end = Date.now() + DRAIN.longest;
    let count = 0;
    let unit: Uint8Array | undefined;
    do {
      unit = await this.readData(record, DRAIN.bytes, DRAIN.timeout, true);
      count += unit?.length ?? 0;
    } while (unit?.length && Date.now() < end);
    if (count > 0) customLog(`[usbHandleMac] Bytes drained: ${count}`);
  }

  /** Adds pieces until they hold the amount or the time is up. Answers the failure that ended it early. */
  private async collect(input: UsbEndpoint, pieces: Buffer[], amount: number, timeout: number): Promise<unknown> {
    let held = pieces.reduce((sum, { length }) => sum + length, 0);
    if (held >= amount) return undefined;
    traceRead(`start: amount=${amount}, timeout=${timeout}, already pending=${held}`);
    const end = Date.now() + (timeout > 0 ? Math.min(timeout, BUDGET.longest) : BUDGET.unstated);
    const packetSize = input.descriptor.wMaxPacketSize || DEFAULT_PACKET_SIZE;
    let failure: unknown;

    while (!failure && held < amount && Date.now() < end) {
      const missing = amount - held;
      const length = Math.max(Math.min(missing, MAX_TRANSFER_LENGTH), packetSize);
      traceRead(
        `loop: targetLength=${amount}, pendingLength=${held}, remainingAmount=${missing}, requesting transferLength=${length}`,
      );
      const patience = clamp(end - Date.now(), 1, BUDGET.perTransfer);
      const { error, bytes } = await this.transferFromInEndpoint(input, length, patience);
      failure = error;
      if (error) {
        const errno = Reflect.get(Object(error), 'errno');
        traceRead(
          `loop error: message=${failureField(error, 'message')}, errno=${errno}, isTimeout=${isTransferTimeout(error)}`,
        );
      } else if (bytes.length === 0) {
        customLog('[usbHandleMac] read 0 data length');
      } else {
        pieces.push(bytes);
        held += bytes.length;
        traceRead(`loop got chunk: size=${bytes.length}, new pendingLength=${held}`);
      }
    }
    traceRead(`exit loop: pendingLength=${held}, target=${amount}`);
    return failure;
  }

  private async transferFromInEndpoint(input: UsbEndpoint, length: number, timeout: number): Promise<TransferOutcome> {
    const { error, bytes } = await transfer(input, Buffer.alloc(length), timeout, this.activeInTransfers);
    if (bytes.length === 0 || !isTransferTimeout(error)) return { error, bytes };
    trace(`[UsbHandleMac] transferFromInEndpoint timeout but got partial data: actualLength=${bytes.length}`);
    return { bytes };
  }

  private handlePossibleDisconnect(device: UsbDevice, error: unknown): void {
    if (DEVICE_GONE.test(errorMessage(error))) this.drop(device);
  }

  private drop(device: UsbDevice): void {
    this.pendingReadBuffers.delete(usbDeviceKey(device));
    this.openedUsbDevices.remove(device);
    attempt(() => device.close());
  }
}

import { TimeUtil } from '#desktop/support/time.util';
import { Lock } from '#desktop/support/waiting';
import type { HardwareDevice } from '../../contract/records';
import { customLog, Log } from '../handle-log';
import type { HotPlugHandler, UsbTransport } from '../transport';
import {
  getQuillmarkUsbDevices,
  isSameDevice,
  OpenedUsbDevices,
  toHardwareDevices,
  type UsbListing,
} from './usb-devices';
import { bulkEndpoint, firstInterface, isTransferTimeout, SEND_TIMEOUT, transfer } from './usb-requests';
import { readSerialNumber, report, tryClose } from './usb-serial-number';
import { loadUsbStack, type UsbDevice } from './usb-stack';

/** A device needs a moment after its arrival, and some need a second look. */
const HOT_PLUG_DELAYS = { attach: 120, followUp: 400, detach: 80 };

/** The transport for devices with a USB interface of their own, everywhere but on macOS. */
export class UsbHandle implements UsbTransport {
  private readonly openedUsbDevices = new OpenedUsbDevices();
  /** Reading a serial number means opening the device, so it is done once for each arrival. */
  private readonly serialCache = new Map<UsbDevice, string>();
  private readonly lock = new Lock();

  constructor(private readonly stack = loadUsbStack()) {}

  @Log
  getDevices(): Promise<HardwareDevice[]> {
    return this.lock.run(async () => toHardwareDevices(await this.getUsbDevices()));
  }

  @Log
  openDevice(record: HardwareDevice): Promise<boolean> {
    return this.lock.run(() => this._openDevice(record));
  }

  @Log
  closeDevice(record: HardwareDevice): boolean {
    const entry = this.openedUsbDevices.named(record);
    if (!entry) return false;
    tryClose(entry.device);
    this.openedUsbDevices.remove(entry.device);
    return true;
  }

  @Log
  async sendData(record: HardwareDevice, data: Uint8Array): Promise<number> {
    const entry = this.openedUsbDevices.named(record);
    const endpoint = entry && bulkEndpoint(entry.device, 'out');
    if (!endpoint) return 0;
    const { error, bytes } = await transfer(endpoint, Buffer.from(data), SEND_TIMEOUT);
    if (!error) return bytes.length;
    report('sendData error', error);
    return 0;
  }

  /** One transfer, which may bring fewer bytes than asked for. */
  @Log
  async readData(
    record: HardwareDevice,
    amount: number,
    timeout: number,
    hideTimeoutError = false,
  ): Promise<Uint8Array | undefined> {
    const entry = this.openedUsbDevices.named(record);
    if (!entry) return undefined;
    const endpoint = bulkEndpoint(entry.device, 'in');
    if (!endpoint) return new Uint8Array();
    const { error, bytes } = await transfer(endpoint, Buffer.alloc(amount), timeout);
    if (error) {
      if (!(hideTimeoutError && isTransferTimeout(error))) report('readData error', error);
      return new Uint8Array();
    }
    if (bytes.length === 0) customLog('[usbHandle] read 0 data length');
    return bytes;
  }

  @Log
  setEventHandler(handler: HotPlugHandler): () => void {
    const queue = new Lock();
    let followUp: NodeJS.Timeout | undefined;
    const runAfter = (delay: number) => void queue.run(() => TimeUtil.wait(delay).then(handler)).catch(() => undefined);

    const onAttach = (device: UsbDevice) => {
      customLog('[usbHandle] USB device attached');
      this.serialCache.delete(device);
      runAfter(HOT_PLUG_DELAYS.attach);
      clearTimeout(followUp);
      followUp = setTimeout(runAfter, HOT_PLUG_DELAYS.followUp, 0);
    };
    const onDetach = (device: UsbDevice) => {
      customLog('[usbHandle] USB device detached');
      this.serialCache.delete(device);
      this.openedUsbDevices.remove(device);
      runAfter(HOT_PLUG_DELAYS.detach);
    };

    this.stack?.on('attach', onAttach);
    this.stack?.on('detach', onDetach);
    return () => {
      clearTimeout(followUp);
      this.stack?.off('attach', onAttach);
      this.stack?.off('detach', onDetach);
    };
  }

  private async getUsbDevices(): Promise<UsbListing> {
    const attached = getQuillmarkUsbDevices(this.stack);
    this.openedUsbDevices.keepAttached(attached);
    for (const device of this.serialCache.keys()) {
      if (!attached.includes(device)) this.serialCache.delete(device);
    }

    const listing: UsbListing = { open: [], closed: [] };
    for (const device of attached) {
      const entry = this.openedUsbDevices.entryOf(device);
      if (entry) listing.open.push(entry);
      else await this.addSerialNumber(device, listing);
    }
    return listing;
  }

  private async addSerialNumber(device: UsbDevice, { closed }: UsbListing): Promise<void> {
    try {
      const serialNumber = this.serialCache.get(device) ?? (await readSerialNumber(device));
      if (serialNumber) this.serialCache.set(device, serialNumber);
      closed.push({ device, serialNumber });
    } catch {
      // The device is silent or belongs to another driver. The next listing tries it again.
    }
  }

  private async _openDevice(record: HardwareDevice): Promise<boolean> {
    const entry = (await this.getUsbDevices()).closed.find((listed) => isSameDevice(record, listed));
    if (!entry) return false;
    try {
      entry.device.open();
    } catch (error) {
      report('device.open error', error);
      return false;
    }
    try {
      const usbInterface = firstInterface(entry.device);
      if (!usbInterface) throw new Error('The device has no interface 0');
      usbInterface.claim();
    } catch (error) {
      report('Failed to claim interface', error);
      tryClose(entry.device);
      return false;
    }
    this.openedUsbDevices.add(entry);
    return true;
  }
}

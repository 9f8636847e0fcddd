/*
 * Opens, lists and closes FTDI devices and moves their data without locks, keeping track of
 * unfinished work by serial number. An open waits for a pending close of the same device, then
 * makes several attempts, and a handle joins the opened list once its line is set up. Transfers
 * mark their device as active, so that checks for dead handles leave it alone meanwhile. A close
 * takes the device off the list at once and finishes in the background, while the pending maps
 * keep devices visible to a listing during an open or close.
 */
import { TimeUtil } from '#desktop/support/time.util';
import type { HardwareDevice } from '../../contract/records';
import { Log } from '../handle-log';
import type { CableTransport } from '../transport';
import { type FtdiInfo, type FtdiLibrary, loadFtdiLibrary, PURGE_RX, PURGE_TX } from './ftdi-library';
import {
  closeQuietly,
  DEAD_HANDLE,
  isSameModel,
  type OpenedFtdiDevice,
  read,
  setUpLine,
  toHardwareDevices,
  write,
} from './ftdi-line';

/**
 * Four attempts have three pauses between them, so a failing open spends 150 on waiting besides
 * the attempts themselves.
 */
const OPEN_ATTEMPTS = 4;
const OPEN_PAUSE = 50;
const CLOSE_SETTLING = 30;

/**
 * Compared as written, unlike on macOS: '007' does not match '7', and a record without a serial
 * number matches only a device that reports an empty one.
 */
function isSameDeviceInfo(record: HardwareDevice, info: FtdiInfo): boolean {
  return isSameModel(record, info) && (record.serialNumber ?? '') === info.serial_number;
}

/** The transport for the sticks and other devices behind an FTDI chip, everywhere but on macOS. */
export class FtdiHandle implements CableTransport {
  private openedFtdiDevices: OpenedFtdiDevice[] = [];
  // All by serial number.
  private readonly pendingCloseBySerial = new Map<string, Promise<void>>();
  private readonly pendingOpenInfos = new Map<string, FtdiInfo>();
  private readonly pendingCloseInfos = new Map<string, FtdiInfo>();
  private readonly activeIoBySerial = new Set<string>();

  constructor(private readonly library = loadFtdiLibrary()) {}

  @Log
  async openDevice(record: HardwareDevice): Promise<boolean> {
    if (!this.library) return false;
    await this.awaitPendingClose(record);
    const opened = this.find(record);
    if (opened) {
      if (this.isAlive(opened)) return false;
      this.removeFromOpenedDevices(record);
      // The removal above has just started closing the dead handle, hence a second wait.
      await this.awaitPendingClose(record);
    }
    for (let attempt = 0; attempt < OPEN_ATTEMPTS; attempt++) {
      if (attempt > 0) await TimeUtil.wait(OPEN_PAUSE);
      // A rejected attempt counts as a failed one, so the loop goes on to the next.
      if (await this.tryOpen(this.library, record).catch(() => false)) return true;
    }
    return false;
  }

  @Log
  closeDevice(record: HardwareDevice): boolean {
    if (!this.find(record)) return false;
    this.removeFromOpenedDevices(record);
    return true;
  }

  /** The library does not tell who an open device is, so those that this transport holds are added. */
  @Log
  async getDevices(): Promise<HardwareDevice[]> {
    // Copied because entries are added below, and the library's own array should stay as it was.
    const infos = [...((await this.library?.getDeviceInfoList()) ?? [])];
    if (infos.some(({ is_open }) => is_open)) {
      const alive = this.openedFtdiDevices.filter((opened) => this.isAlive(opened)).map(({ info }) => info);
      for (const held of [...this.pendingOpenInfos.values(), ...this.pendingCloseInfos.values(), ...alive]) {
        // A device may be known from more than one source, and the serial number keeps it from
        // appearing twice. One without a serial number cannot be told apart and is left out.
        if (held.serial_number && !infos.some((info) => info.serial_number === held.serial_number)) infos.push(held);
      }
    }
    return toHardwareDevices(infos);
  }

  @Log
  async sendData(record: HardwareDevice, data: Uint8Array): Promise<number> {
    const opened = this.find(record);
    return opened ? this.whileActive(opened, () => write(opened.handle, data)) : 0;
  }

  @Log
  async readData(record: HardwareDevice, amount: number, timeout: number): Promise<Uint8Array | undefined> {
    const opened = this.find(record);
    if (!opened) return undefined;
    if (!this.isAlive(opened)) {
      // The caller learns of the dead handle once, through the error; a further read finds nothing
      // open and answers undefined.
      this.removeFromOpenedDevices(record);
      throw new Error(DEAD_HANDLE);
    }
    return this.whileActive(opened, () => read(opened.handle, amount, timeout));
  }

  @Log
  readFlush(record: HardwareDevice): void {
    this.find(record)?.handle.purge(PURGE_RX | PURGE_TX);
  }

  private find(record: HardwareDevice): OpenedFtdiDevice | undefined {
    return this.openedFtdiDevices.find(({ info }) => isSameDeviceInfo(record, info));
  }

  /** A handle is not asked while it is busy with a transfer. */
  private isAlive({ handle, info }: OpenedFtdiDevice): boolean {
    // The set comes first, so that for an active device `is_connected` is not read at all.
    return this.activeIoBySerial.has(info.serial_number) || handle.is_connected;
  }

  private async whileActive<Value>({ info }: OpenedFtdiDevice, transfer: () => Promise<Value>): Promise<Value> {
    if (info.serial_number) this.activeIoBySerial.add(info.serial_number);
    try {
      // Awaited so that the mark is removed when the transfer ends, not as soon as it has started.
      return await transfer();
    } finally {
      this.activeIoBySerial.delete(info.serial_number);
    }
  }

  private async tryOpen(library: FtdiLibrary, record: HardwareDevice): Promise<boolean> {
    // A serial number is enough to open the device, so the record itself supplies the info and the
    // listing is spared. Without one, the device has to be found in the list.
    const info = record.serialNumber
      ? { serial_number: record.serialNumber, usb_vid: record.vendorID, usb_pid: record.productID }
      : (await library.getDeviceInfoList()).find((listed) => isSameDeviceInfo(record, listed));
    if (!info) return false;
    // Entered before the library is asked, so a listing made during the open can still name the
    // device. The `finally` removes it on success, failure and a missing handle alike.
    this.pendingOpenInfos.set(info.serial_number, info);
    try {
      const handle = await library.openDevice(info.serial_number);
      if (!handle) return false;
      await setUpLine(handle, record.productID);
      this.openedFtdiDevices.push({ handle, info });
      return true;
    } finally {
      this.pendingOpenInfos.delete(info.serial_number);
    }
  }

  private async awaitPendingClose(record: HardwareDevice): Promise<void> {
    const serial = record.serialNumber ?? '';
    // With no close pending this awaits undefined and passes on. The promise does not reject over
    // a failed close, since `closeQuietly` swallows that error.
    await this.pendingCloseBySerial.get(serial);
    this.pendingCloseBySerial.delete(serial);
  }

  /** Closes the device, and with it every handle that has died. */
  private removeFromOpenedDevices(record: HardwareDevice): void {
    this.openedFtdiDevices = this.openedFtdiDevices.filter((opened) => {
      const isOwn = isSameDeviceInfo(record, opened.info);
      if (!isOwn && this.isAlive(opened)) return true;
      // Only the device that was asked for stays visible while it closes; others that have died
      // are closed without being listed.
      if (isOwn) this.pendingCloseInfos.set(opened.info.serial_number, opened.info);
      this.pendingCloseBySerial.set(opened.info.serial_number, this.close(opened));
      return false;
    });
  }

  private async close({ handle, info }: OpenedFtdiDevice): Promise<void> {
    await closeQuietly(handle);
    // Part of the promise that an open awaits, so a reopen also sits out this pause.
    await TimeUtil.wait(CLOSE_SETTLING);
    this.pendingCloseInfos.delete(info.serial_number);
  }
}

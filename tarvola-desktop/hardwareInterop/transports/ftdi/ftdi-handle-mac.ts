/*
 * Opens, lists and closes FTDI devices on macOS and moves their data, with each operation queued
 * behind locks. One lock per device key keeps an open, a transfer and a close of the same device
 * in order, and one shared lock surrounds the library work of all devices. An open scans for the
 * record, tries several ways to address the match, sets up the line and only then adds the handle
 * to the opened list. Transfers look their handle up in that list, and handles found disconnected
 * are taken off it and closed.
 */
import { TimeUtil } from '#desktop/support/time.util';
import { Lock } from '#desktop/support/waiting';
import type { HardwareDevice } from '../../contract/records';
import { Log } from '../handle-log';
import type { CableTransport } from '../transport';
import {
  type FtdiDevice,
  type FtdiIdentifier,
  type FtdiInfo,
  type FtdiLibrary,
  loadFtdiLibrary,
  PURGE_RX,
  PURGE_TX,
} from './ftdi-library';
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
import { deviceKey, FtdiScanner, normalizeSerial } from './mac-scan';

const CLOSE_SETTLING = 60;

/** A record without a serial number names any device of its model. */
function isSameDeviceInfo(record: HardwareDevice, info: FtdiInfo): boolean {
  // Both sides are normalised, so a record with '007' matches a device listed as '7'. A serial
  // number of zeros becomes '0', which still counts as one.
  const serial = normalizeSerial(record.serialNumber);
  return isSameModel(record, info) && (!serial || serial === normalizeSerial(info.serial_number));
}

/** The library does not find a serial number that has lost its leading zeros, hence the other ways. */
async function openMatchedDevice(library: FtdiLibrary, info: FtdiInfo): Promise<FtdiDevice | undefined> {
  const { usb_loc_id, description } = info;
  const serial = normalizeSerial(info.serial_number);
  // Tried in this order: the serial number in both its forms, the location, the description. The
  // `typeof` test keeps a location of 0, which a plain truth test would drop.
  const identifiers: FtdiIdentifier[] = [
    ...(serial ? [serial, { serial_number: serial }] : []),
    ...(typeof usb_loc_id === 'number' ? [{ usb_loc_id }] : []),
    ...(description ? [{ description }] : []),
  ];
  let failure: unknown = new Error('No FTDI open identifier available');
  for (const identifier of identifiers) {
    try {
      // Awaited here so that a rejection lands in the catch and the next identifier gets its turn.
      return await library.openDevice(identifier);
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

/** The FTDI transport on macOS, where the library bears only one call at a time. */
export class FtdiHandleMac implements CableTransport {
  private openedFtdiDevices: OpenedFtdiDevice[] = [];
  /** Taken before `ftdiOps`, never inside it. A close holds its device's lock until it has settled. */
  private readonly deviceOpsByKey = new Map<string, Lock>();
  private readonly ftdiOps = new Lock();
  private readonly scanner?: FtdiScanner;

  constructor(private readonly library = loadFtdiLibrary(' on macOS')) {
    // Without a library there is no scanner either; listing then answers an empty array and
    // opening answers false.
    this.scanner = library && new FtdiScanner(library);
  }

  @Log
  openDevice(record: HardwareDevice): Promise<boolean> {
    return this.withDeviceOperationLock(record, async () => {
      const opened = this.find(record);
      if (opened?.handle.is_connected) return false;
      // This queues the dead handle's close on `ftdiOps` before the open below asks for the same
      // lock.
      if (opened) this.removeDisconnectedHandles();
      try {
        return await this.ftdiOps.run(() => this.open(record));
      } catch {
        this.removeDisconnectedHandles();
        return false;
      }
    });
  }

  @Log
  closeDevice(record: HardwareDevice): boolean {
    // The answer comes from the list as it is now, while the close itself waits for its turn
    // behind running operations on the device.
    if (!this.find(record)) return false;
    void this.withDeviceOperationLock(record, async () => {
      // Looked up again, since an operation ahead in the queue may have dropped the handle
      // meanwhile.
      const opened = this.find(record);
      // Taken off the list first, or the clean-up on the next line would close a disconnected
      // handle a second time.
      this.openedFtdiDevices = this.openedFtdiDevices.filter((other) => other !== opened);
      this.removeDisconnectedHandles();
      if (opened) await this.ftdiOps.run(() => closeQuietly(opened.handle));
      // Outside `ftdiOps`, so other devices can work during the pause.
      await TimeUtil.wait(CLOSE_SETTLING);
    });
    return true;
  }

  @Log
  async getDevices(): Promise<HardwareDevice[]> {
    const infos = await this.ftdiOps.run(() => this.scanner?.getDeviceInfoListWithRetry());
    return toHardwareDevices(infos ?? [], (serial) => normalizeSerial(serial) ?? '');
  }

  @Log
  async sendData(record: HardwareDevice, data: Uint8Array): Promise<number> {
    return (await this.withHandle(record, (handle) => write(handle, data))) ?? 0;
  }

  @Log
  readData(record: HardwareDevice, amount: number, timeout: number): Promise<Uint8Array | undefined> {
    return this.withHandle(record, (handle) => {
      if (handle.is_connected) return read(handle, amount, timeout);
      // The close is queued and not awaited, because this code already runs under `ftdiOps`, which
      // that close needs.
      this.removeDisconnectedHandles();
      throw new Error(DEAD_HANDLE);
    });
  }

  @Log
  readFlush(record: HardwareDevice): Promise<void> {
    return this.withHandle(record, async (handle) => handle.purge(PURGE_RX | PURGE_TX));
  }

  private find(record: HardwareDevice): OpenedFtdiDevice | undefined {
    return this.openedFtdiDevices.find(({ info }) => isSameDeviceInfo(record, info));
  }

  /**
   * The caller holds `ftdiOps` throughout, including the scanner's pauses.
   */
  private async open(record: HardwareDevice): Promise<boolean> {
    const infos = await this.scanner?.getDeviceInfoListWithRetry();
    const info = infos?.find((listed) => isSameDeviceInfo(record, listed));
    const handle = info && this.library && (await openMatchedDevice(this.library, info));
    if (!handle) return false;
    // On failure this closes the handle and throws, so the list receives only handles that are set
    // up.
    await setUpLine(handle, record.productID);
    this.openedFtdiDevices.push({ handle, info });
    return true;
  }

  private removeDisconnectedHandles(): void {
    this.openedFtdiDevices = this.openedFtdiDevices.filter(({ handle }) => {
      if (handle.is_connected) return true;
      void this.ftdiOps.run(() => closeQuietly(handle));
      return false;
    });
  }

  /** Under both locks. Answers nothing when the device is not open. */
  private withHandle<Value>(
    record: HardwareDevice,
    work: (handle: FtdiDevice) => Promise<Value>,
  ): Promise<Value | undefined> {
    return this.withDeviceOperationLock(record, () =>
      this.ftdiOps.run(() => {
        // Looked up only under both locks, as a close or reopen may have changed the list while
        // this call waited.
        const opened = this.find(record);
        return opened && work(opened.handle);
      }),
    );
  }

  private withDeviceOperationLock<Value>(record: HardwareDevice, work: () => Promise<Value>): Promise<Value> {
    const key = deviceKey(record.vendorID, record.productID, record.serialNumber);
    const lock = this.deviceOpsByKey.get(key) ?? new Lock();
    this.deviceOpsByKey.set(key, lock);
    // A lock that others still wait for has to stay in the map; otherwise a newcomer would get a
    // fresh one and run beside them.
    return lock.run(work).finally(() => lock.isFree && this.deviceOpsByKey.delete(key));
  }
}

// The part of the `ftdi-d2xx` package that the transports use.
import { loadNativeLibrary } from '../native-library';

export interface FtdiInfo {
  serial_number: string;
  usb_vid: number;
  usb_pid: number;
  usb_loc_id?: number;
  description?: string;
  is_open?: boolean;
}

export interface FtdiDevice {
  readonly is_connected: boolean;
  close(): Promise<void>;
  /** What has come when the amount is there or the read time-out is over. */
  read(amount: number): Promise<Uint8Array>;
  write(data: Uint8Array): Promise<number>;
  purge(mask: number): void;
  setBaudRate(rate: number): void;
  setTimeouts(read: number, write: number): void;
}

/** A plain text is a serial number. */
export type FtdiIdentifier = string | Partial<Pick<FtdiInfo, 'serial_number' | 'usb_loc_id' | 'description'>>;

export interface FtdiLibrary {
  getDeviceInfoList(): Promise<FtdiInfo[]>;
  openDevice(identifier: FtdiIdentifier): Promise<FtdiDevice | undefined>;
  setVIDPID(vendorId: number, productId: number): Promise<void>;
}

export const PURGE_RX = 1;
export const PURGE_TX = 2;

export function loadFtdiLibrary(where = ''): FtdiLibrary | undefined {
  return loadNativeLibrary(
    'ftdi-d2xx',
    `The FTDI library could not be loaded natively${where}. Driver might be missing.`,
  );
}

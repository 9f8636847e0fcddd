/*
 * Lists the FTDI sticks on macOS by pointing the library at one vendor and product pair after
 * another and merging the results. A short-lived cache answers quick repeats, and an empty result
 * is followed by fresh scans after growing pauses. The serial number helpers give the matching and
 * the locks one common spelling.
 */
import { TimeUtil } from '#desktop/support/time.util';
import { STICK_PRODUCT_IDS, VENDOR_IDS } from '../transport';
import type { FtdiInfo, FtdiLibrary } from './ftdi-library';

const CACHE_LIFETIME = 250;
const RETRY_PAUSES = [80, 180];

/**
 * NULs go before the trim, as one at the end would shield a space: '12 \0' becomes '12'. '007'
 * becomes '7', '0000' becomes '0', and a blank text gives undefined.
 */
export function normalizeSerial(text?: string): string | undefined {
  const trimmed = text?.replaceAll('\0', '').trim();
  return trimmed ? trimmed.replace(/^0+/, '') || '0' : undefined;
}

export function deviceKey(vendorId: number, productId: number, serialNumber?: string): string {
  return [vendorId, productId, normalizeSerial(serialNumber) ?? 'none'].join(':');
}

/** Finds the sticks on macOS, where the library sees only the one model that it was last told of. */
export class FtdiScanner {
  private scanCache = { infos: new Array<FtdiInfo>(), until: 0 };

  constructor(private readonly library: FtdiLibrary) {}

  /** A stick that has only just arrived is missed at first. */
  async getDeviceInfoListWithRetry(): Promise<FtdiInfo[]> {
    let infos = await this.scanFtdiDevices(true);
    for (const pause of RETRY_PAUSES) {
      if (infos.length > 0) break;
      await TimeUtil.wait(pause);
      // Bypasses the cache, which would only repeat the empty result.
      infos = await this.scanFtdiDevices(false);
    }
    return infos;
  }

  private async scanFtdiDevices(useCache: boolean): Promise<FtdiInfo[]> {
    const start = Date.now();
    if (useCache && start < this.scanCache.until) return this.scanCache.infos;
    const found = new Map<string, FtdiInfo>();
    for (const vendorId of VENDOR_IDS) {
      for (const productId of STICK_PRODUCT_IDS) {
        // A model that cannot be listed counts as absent, so the others are still scanned.
        for (const info of await this.listModel(vendorId, productId).catch(() => [])) {
          // The location keeps two sticks without serial numbers apart.
          found.set(`${deviceKey(vendorId, productId, info.serial_number)}:${info.usb_loc_id ?? 'none'}`, info);
        }
      }
    }
    this.scanCache = { infos: [...found.values()], until: start + CACHE_LIFETIME };
    return this.scanCache.infos;
  }

  private async listModel(vendorId: number, productId: number): Promise<FtdiInfo[]> {
    // The setting lasts beyond this call, so two scans must not interleave; `FtdiHandleMac` runs
    // them under its `ftdiOps` lock.
    await this.library.setVIDPID(vendorId, productId);
    const infos = await this.library.getDeviceInfoList();
    return infos.filter(({ usb_vid, usb_pid }) => usb_vid === vendorId && usb_pid === productId);
  }
}

import { ImportConfig } from '../config/import.config';
import { BinFormatEnum } from '../foundation/enums';
import type { XYZ } from '../foundation/types';
import type { ImportSession } from './import-session';
import { OLD_HEADER_SIZE } from './sector-layout';

export const isErased = (x: number, y: number, z: number): boolean => (x & y & z) === -1;

export const joinBytes = (high: number, low: number): number => ((high << 24) >> 16) | low;

/** Decodes the samples of one sector after another into the same three lists. */
export class SampleDecoder {
  /** How many samples the lists hold so far. */
  count = 0;
  private readonly view: DataView;
  /** In the order in which the axes are stored. */
  private readonly lists: XYZ;

  constructor(
    private readonly session: ImportSession,
    bytes: Uint8Array,
    [x, y, z]: XYZ,
    private readonly includeInvalid = false,
  ) {
    this.view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    this.lists = session.isFlip ? [y, x, z] : [x, y, z];
  }

  /** Appends the samples of the sector that begins at `offset`, and answers how many there were. */
  add(offset: number, previousHighByte?: number): number {
    const { binFormat, isMagXShift, isFullResolution } = this.session;
    const size = isMagXShift || isFullResolution ? 6 : 3;
    const start = offset + (binFormat === BinFormatEnum.OLD_FORMAT ? OLD_HEADER_SIZE : ImportConfig.sectorHeaderSize);
    const limit = Math.min(offset + ImportConfig.sectorSize, this.view.byteLength);
    const end = start + size * Math.floor((limit - start) / size);
    const before = this.count;
    if (isMagXShift) this.addShifted(start, end, previousHighByte);
    else if (isFullResolution) this.addWords(start, end);
    else this.addBytes(start, end);
    return this.count - before;
  }

  // One loop for each width, because they run for every sample of a recording.
  private addBytes(start: number, end: number): void {
    const { view, includeInvalid } = this;
    const { dataFactor, dataAmountInSector } = this.session;
    const [listX, listY, listZ] = this.lists;
    let { count } = this;
    // The old format's short header leaves room for one sample more than a decoded sector holds.
    const full = count + dataAmountInSector;
    for (let at = start; at < end && count < full; at += 3) {
      const x = view.getInt8(at);
      const y = view.getInt8(at + 1);
      const z = view.getInt8(at + 2);
      if (isErased(x, y, z) && !includeInvalid) continue;
      listX[count] = x * dataFactor;
      listY[count] = y * dataFactor;
      listZ[count++] = z * dataFactor;
    }
    this.count = count;
  }

  private addWords(start: number, end: number): void {
    const { view, includeInvalid } = this;
    const { dataFactor } = this.session;
    const [listX, listY, listZ] = this.lists;
    let { count } = this;
    for (let at = start; at < end; at += 6) {
      const x = view.getInt16(at, true);
      const y = view.getInt16(at + 2, true);
      const z = view.getInt16(at + 4, true);
      if (isErased(x, y, z) && !includeInvalid) continue;
      listX[count] = x * dataFactor;
      listY[count] = y * dataFactor;
      listZ[count++] = z * dataFactor;
    }
    this.count = count;
  }

  /** The high byte of each x lies in the slot before. Without that of the first, the second x stands in for it. */
  private addShifted(start: number, end: number, previousHighByte?: number): void {
    const { view, includeInvalid } = this;
    const { dataFactor } = this.session;
    const [listX, listY, listZ] = this.lists;
    for (let at = start; at < end; at += 6) {
      const high = at > start ? view.getUint8(at - 5) : previousHighByte;
      const x =
        high === undefined
          ? joinBytes(view.getUint8(at + 1), view.getUint8(at + 6))
          : joinBytes(high, view.getUint8(at));
      const y = view.getInt16(at + 2, true);
      const z = view.getInt16(at + 4, true);
      if (isErased(x, y, z) && !includeInvalid) continue;
      listX[this.count] = x * dataFactor;
      listY[this.count] = y * dataFactor;
      listZ[this.count++] = z * dataFactor;
    }
  }
}

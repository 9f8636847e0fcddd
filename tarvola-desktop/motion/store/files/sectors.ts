import { TimeUtil } from '#desktop/support/time.util';
import { ERASED_BYTE, SectorOffset, SECTOR_IN_BLOCK, uint32 } from '../../library/sectors/sector-layout';

export const BYTE_IN_SECTOR = 512;
export const BYTE_IN_SECTOR_HEADER = 14;
export const BYTE_IN_BLOCK = BYTE_IN_SECTOR * SECTOR_IN_BLOCK;
export const BYTE_IN_MOTION_HEADER = 512;

/** Ten years after 2000. Earlier times come from a clock that was never set. */
export const EARLIEST_PLAUSIBLE_TIME = Date.UTC(2000, 0) + 315_360_000_000;

/** Milliseconds since 1970, 0 for an erased sector. */
export function sectorTime(bytes: Uint8Array, offset = 0): number {
  const seconds = uint32(bytes, offset + SectorOffset.TIME);
  return TimeUtil.isFF(seconds) ? 0 : TimeUtil.from2000Seconds(seconds);
}

/** The time of each whole sector. */
export function sectorTimes(bytes: Uint8Array): number[] {
  const length = Math.floor(bytes.length / BYTE_IN_SECTOR);
  return Array.from({ length }, (_, sector) => sectorTime(bytes, sector * BYTE_IN_SECTOR));
}

export function blocksOf(size: number): number {
  return Math.ceil(size / BYTE_IN_BLOCK);
}

/** The erased bytes that fill up the last block of a file of this size. */
export function blockPadding(size: number): Buffer {
  return Buffer.alloc(Math.max(1, blocksOf(size)) * BYTE_IN_BLOCK - size, ERASED_BYTE);
}

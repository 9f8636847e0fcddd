import type { MotionBinDto } from '#common/records/motion/motion-file';
import { SECTOR_IN_BLOCK } from '../../library/sectors/sector-layout';
import { header } from './file-format';
import { MotionFileUtil } from './motion-file.util';
import {
  blocksOf,
  BYTE_IN_BLOCK,
  BYTE_IN_MOTION_HEADER,
  BYTE_IN_SECTOR,
  BYTE_IN_SECTOR_HEADER,
  EARLIEST_PLAUSIBLE_TIME,
  sectorTime,
  sectorTimes,
} from './sectors';

const FIRST_TIME_CHUNK = 2000 * BYTE_IN_SECTOR;

export type FileExtent = Pick<
  MotionBinDto,
  'numberOfBlocks' | 'numberOfSectors' | 'latestSectorTime' | 'firstTimestamp' | 'hasHeader'
>;

/**
 * How much of a file its row describes. The file may have grown, or another recording may have taken its place; the
 * time of the last counted sector tells.
 */
export function describedPart(bin: FileExtent & Pick<MotionBinDto, 'name'>): 'all' | 'beginning' | 'none' {
  const { name, numberOfBlocks, numberOfSectors, latestSectorTime, hasHeader } = bin;
  const blocks = blocksOf(MotionFileUtil.size(name));
  const isThere = sectorTimeAt(name, numberOfSectors - 1, hasHeader) === latestSectorTime;
  if (!isThere || blocks < numberOfBlocks) return 'none';
  return blocks === numberOfBlocks ? 'all' : 'beginning';
}

/** Reads back from the end to the last recorded sector. Nothing for a file in which all are erased. */
export function measure(name: string): FileExtent | undefined {
  const hasHeader = header(name) !== undefined;
  const numberOfBlocks = blocksOf(MotionFileUtil.size(name));
  for (let block = numberOfBlocks - 1; block >= 0; block--) {
    const times = sectorTimes(MotionFileUtil.read(name, block * BYTE_IN_BLOCK, BYTE_IN_BLOCK));
    const last = times.findLastIndex(Boolean);
    const numberOfSectors = block * SECTOR_IN_BLOCK + last + 1 - Number(hasHeader);
    if (last < 0 || numberOfSectors === 0) continue;
    const first = firstTimestamp(name, hasHeader);
    return { numberOfBlocks, numberOfSectors, latestSectorTime: times[last], hasHeader, firstTimestamp: first };
  }
  return undefined;
}

/** The first plausible sector time, or else the first one at all. */
export function firstTimestamp(name: string, hasHeader?: boolean): number | undefined {
  const size = MotionFileUtil.size(name);
  let first: number | undefined;
  for (let offset = hasHeader ? BYTE_IN_MOTION_HEADER : 0; offset < size; offset += FIRST_TIME_CHUNK) {
    const times = sectorTimes(MotionFileUtil.read(name, offset, FIRST_TIME_CHUNK));
    const plausible = times.find((time) => time >= EARLIEST_PLAUSIBLE_TIME);
    if (plausible) return plausible;
    first ??= times.find(Boolean);
  }
  return first;
}

/** 0 for an erased sector, nothing for one that does not exist. */
export function sectorTimeAt(name: string, index: number, hasHeader?: boolean): number | undefined {
  if (index < 0 || !MotionFileUtil.exists(name)) return undefined;
  const offset = index * BYTE_IN_SECTOR + (hasHeader ? BYTE_IN_MOTION_HEADER : 0);
  const bytes = MotionFileUtil.read(name, offset, BYTE_IN_SECTOR_HEADER);
  return bytes.length === BYTE_IN_SECTOR_HEADER ? sectorTime(bytes) : undefined;
}

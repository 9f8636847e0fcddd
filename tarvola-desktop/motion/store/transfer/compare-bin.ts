import type { MotionBinDto, SharedMotionFileDto } from '#common/records/motion/motion-file';
import { sectorTimeAt } from '../files/file-extent';

type Comparable = SharedMotionFileDto & Pick<MotionBinDto, 'hasHeader'>;

/** How the recording of `a` relates to that of `b`: "SUBSET" means that `b` contains it. */
export function compareBin(a: Comparable, b: Comparable): 'IDENTICAL' | 'SUBSET' | 'SUPERSET' | 'DIFFERENT' {
  if (a.collarId !== b.collarId || a.dataType !== b.dataType) return 'DIFFERENT';
  const [sectorsA, sectorsB] = [a.numberOfSectors ?? 0, b.numberOfSectors ?? 0];
  const endTogether = a.latestSectorTime === b.latestSectorTime;
  if (!a.firstTimestamp || !b.firstTimestamp) return endTogether && sectorsA === sectorsB ? 'IDENTICAL' : 'DIFFERENT';
  if (a.firstTimestamp !== b.firstTimestamp) return 'DIFFERENT';
  // The counts may be one apart, because a text header is not told from a sector everywhere.
  if (endTogether && Math.abs(sectorsA - sectorsB) <= 1) return 'IDENTICAL';
  if (sectorsB > sectorsA) return 'SUBSET';
  const isEndOfB = (index: number) => sectorTimeAt(a.name, index, a.hasHeader) === (b.latestSectorTime ?? NaN);
  return sectorsA > sectorsB && [sectorsB - 1, sectorsB - 2, sectorsB].some(isEndOfB) ? 'SUPERSET' : 'DIFFERENT';
}

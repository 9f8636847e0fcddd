import { clamp } from '#common/clamp';
import { BasicCalc } from '../calc/basic.calc';
import { ImportService } from './import.service';
import { SectorImportService } from './sector-import.service';
import type { SectorPoint, SectorRecord } from './sector-records';

export interface SectorRange {
  startIndex: number;
  endIndex: number;
}

/** Finds sectors by time in the recording that `ImportService` has open. */
export class SectorFindService {
  /** The sector that holds a time; before the session begins, its first. */
  static index(time: number): number {
    return search(time).current;
  }

  /** From the sector that holds the first time up to, but without, the first that begins after the second one. */
  static range(startTime: number, endTime: number): SectorRange {
    const { current } = search(startTime);
    return { startIndex: current, endIndex: search(endTime).next };
  }

  /** The first sector from `index` on that decodes; no `sector` once the session's end is passed. */
  static byIndex(index: number): { index: number; sector?: SectorRecord } {
    for (; index <= ImportService.session.endSector; index++) {
      const sector = SectorImportService.do(index);
      if (sector) return { index, sector };
    }
    return { index };
  }
}

/**
 * The last sector that begins at or before a time, and the first that begins after it. Sectors without a time are
 * passed over. Every third step halves the rest, which ends soon however uneven the times are.
 */
function search(time: number): { current: number; next: number } {
  const { startSector, endSector, startTime, endTime } = ImportService.session;
  let before = { index: startSector, time: startTime };
  let after = { index: endSector + 1, time: endTime };
  let next = after.index;
  for (let step = 1; after.index - before.index > 1; step++) {
    const share = step % 3 === 0 ? 0.5 : BasicCalc.fraction(before.time, after.time, time);
    const wanted = Math.floor(BasicCalc.interpolate(before.index, after.index, share)) || 0;
    const index = clamp(wanted, before.index + 1, after.index - 1);
    const found = firstTime(index, after.index);
    if (found && found.time <= time) {
      before = found;
    } else {
      after = { index, time: found?.time ?? after.time };
      next = found?.index ?? next;
    }
  }
  return { current: before.index, next };
}

function firstTime(index: number, end: number): SectorPoint | undefined {
  for (; index < end; index++) {
    const point = SectorImportService.time(index);
    if (point) return point;
  }
  return undefined;
}

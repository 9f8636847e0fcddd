import { BasicCalc } from '../calc/basic.calc';
import { ImportConfig } from '../config/import.config';
import { ErrorEnum } from '../foundation/enums';
import { LogUtil } from '../foundation/log.util';
import { ImportService } from './import.service';
import { SectorImportService } from './sector-import.service';
import type { SectorPoint, SectorRecord } from './sector-records';

const MAX_ITERATIONS = 1000;

export interface SectorRange {
  startIndex: number;
  endIndex: number;
}

/** Finds sectors by time in the recording that `ImportService` has open. */
export class SectorFindService {
  /** An interpolation search. It always answers a sector of the session, near erased ones only a close one. */
  static index(time: number): number {
    const { startSector, endSector, startTime, endTime } = ImportService.session;
    let start = { index: startSector, time: startTime };
    let end = { index: endSector, time: endTime };
    for (let iteration = 0; iteration < MAX_ITERATIONS; iteration++) {
      const index = SectorFindService.targetIndex(start, end, time);
      if (index === start.index || index === end.index) return index;
      if (Number.isNaN(index)) return start.index;

      const probe = SectorFindService.timeByIndex(index, startSector, endSector);
      if (probe === 'max') return end.index;
      if (probe === 'min') return start.index;
      if (probe === time) return index;
      if (probe > time) {
        if (probe >= end.time) return end.index;
        end = { index, time: probe };
      } else {
        if (probe <= start.time) return start.index;
        start = { index, time: probe };
      }
    }
    LogUtil.do(ErrorEnum.SECTOR_NOT_FOUND);
    return Math.abs(start.time - time) < Math.abs(end.time - time) ? start.index : end.index;
  }

  /** The sectors of a time span with the configured margin, within the session. */
  static range(startTime: number, endTime: number): SectorRange {
    const { startSector, endSector } = ImportService.session;
    return {
      startIndex: Math.max(SectorFindService.index(startTime) - ImportConfig.sectorBuffer, startSector),
      endIndex: Math.min(SectorFindService.index(endTime) + ImportConfig.sectorBuffer, endSector),
    };
  }

  /** `range`, widened where the search stopped short, so that it holds every sample of the span. */
  static coveringRange(startTime: number, endTime: number): SectorRange {
    const { startSector, endSector } = ImportService.session;
    const timeAt = (index: number) => SectorImportService.time(index)?.time;
    let { startIndex, endIndex } = SectorFindService.range(startTime, endTime);
    while (startIndex > startSector && (timeAt(startIndex) ?? Infinity) > startTime) startIndex--;
    while (endIndex < endSector && (timeAt(endIndex) ?? -Infinity) <= endTime) endIndex++;
    return { startIndex, endIndex };
  }

  /** The first sector from `index` on that decodes; no `sector` once the session's end is passed. */
  static byIndex(index: number): { index: number; sector?: SectorRecord } {
    for (; index <= ImportService.session.endSector; index++) {
      const sector = SectorImportService.do(index);
      if (sector) return { index, sector };
    }
    return { index };
  }

  /** The nearest readable time, trying the target and then alternately above and below it. */
  static timeByIndex(target: number, min: number, max: number): number | 'max' | 'min' {
    for (let offset = 0; ; offset = offset > 0 ? -offset : 1 - offset) {
      if (target + offset > max) return 'max';
      if (target + offset < min) return 'min';
      const point = SectorImportService.time(target + offset);
      if (point) return point.time;
    }
  }

  static targetIndex(start: SectorPoint, end: SectorPoint, time: number): number {
    return Math.floor(BasicCalc.interpolate(start.index, end.index, BasicCalc.fraction(start.time, end.time, time)));
  }
}

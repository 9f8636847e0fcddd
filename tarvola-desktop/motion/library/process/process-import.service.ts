/*
 * Cuts the recordings into chunks along grid lines counted from the session's first sector, and
 * reads acceleration and magnetic field for them. A pass calls `start`, then `next` until
 * `isDone`; the position is static, so two passes cannot overlap. Work by segments gets its plan
 * from `segmentChunkRanges` instead, and `readChunk` needs no position. For each chunk the
 * acceleration is read first, because its times decide which part of the field is read and aligned
 * to it.
 */
import { CalibrationState } from '../calibration/calibration-state';
import { ImportConfig } from '../config/import.config';
import { ArrayUtil } from '../foundation/array.util';
import { DataTypeEnum } from '../foundation/enums';
import { reusedList, reusedXYZ } from '../foundation/reused-lists';
import { TimeUtil } from '../foundation/time.util';
import type { TimedPosition } from '../positions/position-help.service';
import { ImportService } from '../sectors/import.service';
import { SectorFindService } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';
import { samplesOf, timedSamples, type TimedSamples } from '../sectors/sector-run';
import { alignField } from './align-field';
import type { ChunkInput, ChunkPlan } from './chunk-records';

export interface SegmentChunks {
  /** For each segment, the chunks that cover it. */
  ranges: ChunkPlan[][];
  /** No chunk of the calibration ends after this sector. */
  allMaxEndIndex: number;
  sectorAmount: number;
}

const accLists = reusedXYZ();
const fieldLists = reusedXYZ();
/**
 * Only the alignment needs the field's times, so they can share one list. The acceleration's times
 * stay with the chunk, which is why `accImport` passes no such list.
 */
const fieldTimes = reusedList<Float64Array>(Float64Array);
const alignedLists = reusedXYZ();

/**
 * Inside `work`, `ImportService.session` is the recording of this data type. Acceleration and
 * field are therefore read one after the other, not nested.
 */
function reading<T>(dataType: DataTypeEnum, work: () => T): T {
  ImportService.open(dataType);
  return ImportService.closeAfter(work);
}

/** The grid line at or before a sector and its margin. */
function gridStart(sector: number): number {
  // With a start sector of 20, 100 sectors to a chunk and a buffer of 5, sector 130 gives
  // floor(105 / 100) = 1 and so 120, while sector 123 gives floor(98 / 100) = 0 and so 20. The
  // maximum with 0 keeps the margin from reaching before the session.
  const { startSector } = CalibrationState.current.accSession;
  const { sectorAmount, sectorBuffer } = ImportConfig;
  return startSector + Math.max(0, Math.floor((sector - sectorBuffer - startSector) / sectorAmount)) * sectorAmount;
}

/** The grid line at or after a sector and its margin, or the session's end. */
function gridEnd(sector: number): number {
  const { startSector, endSector } = CalibrationState.current.accSession;
  const { sectorAmount, sectorBuffer } = ImportConfig;
  return Math.min(
    endSector,
    startSector + Math.ceil((sector + sectorBuffer - startSector) / sectorAmount) * sectorAmount,
  );
}

/**
 * The end counts as well: with 100 sectors to a chunk, 220 to 250 makes 31, while 120 to 220 stays
 * at 100. The count is at least 1 as long as the index is below the end, so `next` always
 * advances.
 */
const sectorCount = (index: number, endIndex: number) => Math.min(ImportConfig.sectorAmount, endIndex - index + 1);

const emptyChunk = (): ChunkInput => ({ time: new Float64Array(0), acc: ArrayUtil.XYZ(0), mag: ArrayUtil.XYZ(0) });

/** Reads the calibration's recordings in chunks on a fixed grid, so that every pass sees the same chunks. */
export class ProcessImportService {
  private static index = 0;
  private static endIndex = 0;
  private static readonly sectorCache = new Map<number, number>();
  private static sectorCacheKey = '';

  static start(startTime: number, endTime: number): void {
    reading(DataTypeEnum.ACC, () => {
      ProcessImportService.index = gridStart(SectorFindService.index(startTime));
      ProcessImportService.endIndex = gridEnd(SectorFindService.index(endTime));
    });
  }

  static isDone(): boolean {
    return ProcessImportService.index >= ProcessImportService.endIndex;
  }

  static next(): ChunkInput {
    const { index, endIndex } = ProcessImportService;
    ProcessImportService.index += sectorCount(index, endIndex);
    return ProcessImportService.readChunk(index, endIndex);
  }

  static readChunk(index: number, endIndex: number): ChunkInput {
    const { time, acc, startAcc, endAcc } = ProcessImportService.accImport(index, index + sectorCount(index, endIndex));
    // A single sample has no interval to step through.
    if (time.length < 2) return emptyChunk();
    // Without any field samples the last time is undefined. The check below is written as a
    // negated comparison so that this case, too, gives an empty chunk.
    const field = ProcessImportService.magImport(time);
    // Where the field is not recorded, a reading from before says nothing.
    if (!(field.time[field.time.length - 1] >= time[0])) return emptyChunk();
    return { time, acc, mag: alignField(field, time, alignedLists(time.length)), startAcc, endAcc };
  }

  static segmentChunkRanges(positions: TimedPosition[], allEndTime?: number): SegmentChunks {
    return reading(DataTypeEnum.ACC, () => {
      const sectors = ProcessImportService.sectorsOf(positions);
      // Segment i runs from position i to position i + 1, so n positions give n - 1 ranges.
      // Neighbouring segments may list the same chunk, and it then has the same key in both.
      const ranges = sectors.slice(1).map((sector, segment) => {
        const end = gridEnd(sector);
        const chunks: ChunkPlan[] = [];
        for (let index = gridStart(sectors[segment]); index < end; index += ImportConfig.sectorAmount) {
          chunks.push(ProcessImportService.chunkAt(index, end));
        }
        return chunks;
      });
      // Without an end time, Infinity makes `gridEnd` answer the session's end.
      const allMaxEndIndex = gridEnd(allEndTime === undefined ? Infinity : SectorFindService.index(allEndTime));
      return { ranges, allMaxEndIndex, sectorAmount: ImportConfig.sectorAmount };
    });
  }

  /** The chunk that begins at a grid line, in a range that ends at `end`. */
  static chunkAt(index: number, end: number): ChunkPlan {
    const endIndex = Math.min(end, index + ImportConfig.sectorAmount);
    // The count is part of the key because a chunk cut short by the session's end differs from the
    // full one at the same grid line: 220:31 is not 220:100.
    return { key: `${index}:${sectorCount(index, end)}`, index, endIndex };
  }

  /**
   * Must run while the acceleration is open, as it reads the session. Sectors are remembered by
   * time and forgotten when the file, its bounds or a clock setting changes, since the same time
   * may then lie in another sector.
   */
  private static sectorsOf(positions: TimedPosition[]): number[] {
    const { sectorCache } = ProcessImportService;
    const { binFilePath, startSector, endSector } = ImportService.session;
    const { timeDrift, gpsTimeDifference, onlyMagTimedrift } = ImportConfig;
    const key = JSON.stringify([binFilePath, startSector, endSector, timeDrift, gpsTimeDifference, onlyMagTimedrift]);
    if (key !== ProcessImportService.sectorCacheKey) sectorCache.clear();
    ProcessImportService.sectorCacheKey = key;
    return positions.map(({ time }) => {
      const sector = sectorCache.get(time) ?? SectorFindService.index(time);
      sectorCache.set(time, sector);
      return sector;
    });
  }

  private static accImport(start: number, end: number) {
    const margin = ImportConfig.sectorBuffer + 1;
    const read = reading(DataTypeEnum.ACC, () => {
      const { startSector, endSector } = ImportService.session;
      const first = Math.max(startSector, start - margin);
      return SectorImportService.multiple(first, Math.max(0, Math.min(endSector, end + margin) - first), accLists);
    });
    // More sectors are read than the chunk holds. Those outside only serve the moving averages:
    // the last one before the chunk and the first one after it.
    const sectors = read.sectors.filter(({ index }) => index >= start && index < end);
    const before = read.sectors.findLast(({ index }) => index < start);
    const after = read.sectors.find(({ index }) => index >= end);
    const { time, data: acc } = timedSamples({ sectors, data: read.data });
    return { time, acc, startAcc: samplesOf(read, before), endAcc: samplesOf(read, after) };
  }

  private static magImport(accTimes: Float64Array): TimedSamples {
    const { startTime, endTime } = TimeUtil.startEnd(accTimes);
    return reading(DataTypeEnum.MAG, () => {
      // The field has sectors of its own, so they are looked up by time and not by the
      // acceleration's sector numbers.
      const first = SectorFindService.index(startTime);
      // The sector behind the span only lends its time to the spacing of the one before.
      const last = Math.min(SectorFindService.index(endTime) + 1, ImportService.session.endSector);
      const { sectors, data } = SectorImportService.multiple(first, last - first + 1, fieldLists);
      return timedSamples({ sectors: sectors.filter(({ time }) => time <= endTime), data }, fieldTimes);
    });
  }
}

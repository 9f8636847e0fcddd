/*
 * Surveys a bin file sector by sector, without using the session search. Each sector is read raw
 * and put into a category, neighbours of the same category are gathered into segments, and valid
 * headers are compared with the previous valid one to find jumps of the clock. Failed opens and
 * reads do not throw: the first gives a report without segments, the second gives invalid sectors.
 */
import { closeSync, openSync, readSync } from 'node:fs';
import { ImportConfig } from '../config/import.config';
import { BinFormatEnum } from '../foundation/enums';
import { SectorHeaderParseService } from '../sectors/sector-header-parse.service';
import {
  ERASED_BYTE,
  firstSectorPosition,
  isAllBytes,
  OLD_HEADER_SIZE,
  SECTOR_IN_BLOCK,
} from '../sectors/sector-layout';
import type { BinDescriptor, HeaderRecord } from '../sectors/sector-records';

const BATCH_SECTORS = 2000;
/** A sector this many times later than expected is a jump of the clock. */
const GAP_FACTOR = 2.5;

/**
 * Both sector numbers are included in the segment. Times come from parsed headers, so a segment
 * that is erased, zeroed or invalid has none.
 */
export interface SectorSegment {
  category: 'ff' | '00' | 'valid' | 'invalid';
  startSector: number;
  endSector: number;
  count: number;
  startTime?: number;
  endTime?: number;
}

export interface SectorTimeReport {
  binFilePath: string;
  totalSectors: number;
  segments: SectorSegment[];
  /** `sectorIndex` is the sector after the jump. */
  timeGaps: { sectorIndex: number; duration: number }[];
}

type CheckedBin = Pick<BinDescriptor, 'filePath' | 'format'> & { numberOfSectors?: number };

function orNothing<T>(work: () => T): T | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** Every sector in turn; nothing for one that could not be read whole. */
function* readSectors(handle: number, format: BinFormatEnum, total: number): Generator<Uint8Array | undefined> {
  const { sectorSize } = ImportConfig;
  // One buffer serves all batches and the yielded sectors are views into it, so a sector must be
  // used before the next batch is read.
  const batch = new Uint8Array(BATCH_SECTORS * sectorSize);
  for (let first = 0; first < total; first += BATCH_SECTORS) {
    const size = Math.min(BATCH_SECTORS, total - first) * sectorSize;
    const position = firstSectorPosition(format) + first * sectorSize;
    // A read that throws counts as zero bytes, which makes each sector of that batch undefined
    // while later batches are still tried.
    const filled = orNothing(() => readSync(handle, batch, 0, size, position)) ?? 0;
    for (let end = sectorSize; end <= size; end += sectorSize) {
      // After a short read the rest of the buffer may still hold the previous batch. If two and a
      // half sectors were filled, the third is therefore reported as unread.
      yield end <= filled ? batch.subarray(end - sectorSize, end) : undefined;
    }
  }
}

/**
 * The blank patterns are tested before parsing, so an erased or zeroed sector gets its own
 * category whatever the parser would make of it.
 */
function classify(
  sector: Uint8Array | undefined,
  index: number,
  format: BinFormatEnum,
): [SectorSegment['category'], HeaderRecord?] {
  if (!sector) return ['invalid'];
  if (isAllBytes(sector, ERASED_BYTE)) return ['ff'];
  if (isAllBytes(sector, 0)) return ['00'];
  const header = SectorHeaderParseService.do(sector, index, format);
  return header ? ['valid', header] : ['invalid'];
}

function isJump(previous: HeaderRecord, header: HeaderRecord, format: BinFormatEnum): boolean {
  const headerSize = format === BinFormatEnum.OLD_FORMAT ? OLD_HEADER_SIZE : ImportConfig.sectorHeaderSize;
  const sampleSize = header.isFullResolution || header.isMagXShift ? 6 : 3;
  const samples = Math.floor((ImportConfig.sectorSize - headerSize) / sampleSize);
  // The distance in sectors counts, so skipped sectors are no jump by themselves. If a sector
  // lasts 10 seconds and the previous header is 4 sectors back, 40 seconds are expected and only
  // more than 100 are a jump. A clock set back gives a negative difference and is not reported.
  const expected = (samples / header.sampleRate) * 1000 * (header.index - previous.index);
  return header.time - previous.time > GAP_FACTOR * expected;
}

/**
 * Grows the last segment in place when the category matches, so the objects in the list must not
 * be shared with anyone who expects them to stay as they are.
 */
function append(segments: SectorSegment[], segment: SectorSegment): void {
  const last = segments.at(-1);
  if (last?.category !== segment.category) {
    segments.push(segment);
    return;
  }
  last.endSector = segment.endSector;
  last.count += segment.count;
  // A hidden erased run has no time, and the last known one is kept.
  last.endTime = segment.endTime ?? last.endTime;
}

/** A collar leaves the rest of a block erased at its daily restart; that is no damage. */
function hideShortErasedRuns(segments: SectorSegment[]): SectorSegment[] {
  const result: SectorSegment[] = [];
  for (const segment of segments) {
    const isHidden = segment.category === 'ff' && segment.count <= SECTOR_IN_BLOCK;
    // Relabelled runs merge with their valid neighbours: valid 0-9, erased 10-12 and valid 13-20
    // become one valid segment 0-20 with a count of 21.
    append(result, isHidden ? { ...segment, category: 'valid' } : segment);
  }
  return result;
}

/** Reports which stretches of a file are erased, zeroed, unreadable or valid, and where its clock jumps. */
export class CheckTimeService {
  static readonly isAllBytes = isAllBytes;

  static do({ filePath, format, numberOfSectors }: CheckedBin, hideDailyFf = true): SectorTimeReport {
    const totalSectors = numberOfSectors ?? 0;
    const report: SectorTimeReport = { binFilePath: filePath, totalSectors, segments: [], timeGaps: [] };
    // Without a sector count nothing is opened, and the report stays empty.
    const handle = totalSectors > 0 ? orNothing(() => openSync(filePath, 'r')) : undefined;
    if (handle === undefined) return report;

    try {
      let previous: HeaderRecord | undefined;
      // The iterator's own forEach pulls sectors one at a time, so the file is never held in
      // memory as a whole.
      readSectors(handle, format, totalSectors).forEach((sector, index) => {
        const [category, header] = classify(sector, index, format);
        const time = header?.time;
        append(report.segments, {
          category,
          startSector: index,
          endSector: index,
          count: 1,
          startTime: time,
          endTime: time,
        });
        if (header && previous && isJump(previous, header, format)) {
          report.timeGaps.push({ sectorIndex: index, duration: header.time - previous.time });
        }
        // Sectors without a header leave the previous one in place, so a jump across an erased
        // stretch is still measured.
        previous = header ?? previous;
      });
    } finally {
      closeSync(handle);
    }
    return hideDailyFf ? { ...report, segments: hideShortErasedRuns(report.segments) } : report;
  }
}

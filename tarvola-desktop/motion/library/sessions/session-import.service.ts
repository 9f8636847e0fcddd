/*
 * Finds the sessions in a range of sectors of one bin file. A search alternates between looking
 * for a sector that can open a session and following it until a pause or the range ends it, then
 * resumes where the follower stopped. Both steps read through SectorImportService without being
 * handed a file, so the bin must be opened first and stay open until the loop is done.
 */
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { BasicCalc } from '../calc/basic.calc';
import { ImportConfig } from '../config/import.config';
import { ArrayUtil } from '../foundation/array.util';
import { ImportService } from '../sectors/import.service';
import { SectorImportService } from '../sectors/sector-import.service';
import type { BinDescriptor, CompactHeader, HeaderRecord } from '../sectors/sector-records';
import { SessionHelpService } from './session-help.service';

const MAX_RANGE_SAMPLES = 200;

interface SessionStart {
  header: HeaderRecord;
  compact: CompactHeader;
}

function findStart({ format, dataType }: BinDescriptor, from: number, end: number): SessionStart | undefined {
  // The last sector is left out because a session needs a second sector after its first.
  for (let index = from; index < end; index++) {
    const header = SectorImportService.header(index, format, dataType);
    if (!header || header.isFFStart || header.is0Start) continue;
    if (header.dataType !== dataType || header.binFormat !== format) continue;
    const compact = SectorImportService.nextHeader(index, format, dataType);
    if (compact) return { header, compact };
  }
  return undefined;
}

/** Answers the session's last sector, and the index from which the search for the next session goes on. */
function findEnd({ header, compact }: SessionStart, end: number): { last: CompactHeader; next: number } {
  const { smallGap, bigQualifier } = ImportConfig.sessionQualifier;
  const deltaT = SessionHelpService.deltaT(header);
  let last = compact;
  let next = header.index + 1;
  while (next <= end) {
    const amount = Math.min(ImportConfig.sectorAmount, end - next + 1);
    // The age is taken anew for each batch, so a session that reaches bigQualifier tolerates
    // longer pauses from the next batch on.
    const allowedGap = last.time - header.time < bigQualifier ? smallGap : SessionHelpService.bigGap(header);
    const scan = SectorImportService.nextHeaders(last, next, amount, header.binFormat, deltaT, allowedGap);
    // A batch without a new sector is skipped whole, or the loop would read it again forever. If
    // the scan stopped there instead, next stays put so that the following search sees those
    // sectors.
    if (scan.header.index !== last.index) next = scan.header.index + 1;
    else if (!scan.done) next += amount;
    last = scan.header;
    if (scan.done) break;
  }
  return { last, next };
}

export class SessionImportService {
  /** The sessions in the sectors `start` to `end`, both included. */
  static do(bin: BinDescriptor, { start, end }: { start: number; end: number }): MotionSessionDto[] {
    ImportService.openBin(bin);
    return ImportService.closeAfter(() => {
      const sessions: MotionSessionDto[] = [];
      let first = findStart(bin, start, end);
      while (first) {
        const { last, next } = findEnd(first, end);
        const session = SessionHelpService.fromImport(bin, first.header, last);
        if (session?.sensorRange === ImportConfig.defaultSensorRange) {
          session.sensorRange = SessionImportService.sampleSensorRange(session);
        }
        if (session) sessions.push(session);
        // The index next is at least one past the session's first sector, so the search moves on
        // even when the session was dropped.
        first = findStart(bin, next, end);
      }
      return sessions;
    });
  }

  /** Estimates a range that the recording does not state, taking the animal to be mostly at rest. */
  static sampleSensorRange({ startSector, endSector }: Pick<MotionSessionDto, 'startSector' | 'endSector'>): number {
    // A span of 1000 gives 200 samples 5 sectors apart, and a span of 50 gives 50 neighbouring
    // ones. The minimum of 1 keeps the step from being a division by zero.
    const span = Math.max(1, endSector - startSector);
    const count = Math.min(MAX_RANGE_SAMPLES, span);
    const step = Math.floor(span / count);
    const estimates = ArrayUtil.index(count)
      .map((i) => SectorImportService.sensorRangeSample(startSector + i * step))
      .filter((estimate) => !Number.isNaN(estimate));
    const median = BasicCalc.median(estimates);
    // The limits are 3, 6 and 12, so a median of 3.5 gives 4. A median that is NaN fails each
    // comparison and gives 16.
    return [2, 4, 8].find((range) => median < 1.5 * range) ?? 16;
  }
}

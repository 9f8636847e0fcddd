import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { ImportConfig } from '../config/import.config';
import type { XYZ } from '../foundation/types';
import { ImportService } from '../sectors/import.service';
import { SectorFindService, type SectorRange } from '../sectors/sector-find.service';
import { SectorImportService } from '../sectors/sector-import.service';
import type { SectorRun } from '../sectors/sector-records';
import { samplesOf, timedSamples } from '../sectors/sector-run';

export interface MotionChunk {
  data: XYZ;
  /** Motion time of each sample. */
  time: Float64Array;
  /** One for each sector. */
  temperature: Int8Array;
  /** The samples of the sectors just before and just after. */
  startData?: XYZ;
  endData?: XYZ;
}

/** This thread's cursor over the sectors of a time span. */
export class ProcessMotionImportService {
  private static cursor?: SectorRange & { session: MotionSessionDto };

  static start(startTime: number, endTime: number, session: MotionSessionDto): void {
    const range = ImportService.withRecording(session, () => SectorFindService.range(startTime, endTime));
    ProcessMotionImportService.cursor = { ...range, session };
  }

  static isDone(): boolean {
    const { cursor } = ProcessMotionImportService;
    return !cursor || cursor.startIndex >= cursor.endIndex;
  }

  /** The next chunk; nothing when none of its sectors decodes. */
  static next(): MotionChunk | undefined {
    const { cursor } = ProcessMotionImportService;
    if (!cursor || ProcessMotionImportService.isDone()) return undefined;
    const { session, startIndex, endIndex } = cursor;
    const amount = Math.min(ImportConfig.sectorAmount, endIndex - startIndex);
    cursor.startIndex += amount;
    return ImportService.withRecording(session, () => ProcessMotionImportService.dataImport(startIndex, amount));
  }

  static dataImport(index: number, amount: number): MotionChunk | undefined {
    const margin = ImportConfig.sectorBuffer + 1;
    const read = SectorImportService.multiple(Math.max(0, index - margin), amount + 2 * margin);
    const sectors = read.sectors.filter((sector) => sector.index >= index && sector.index < index + amount);
    const last = sectors.at(-1);
    if (!last) return undefined;

    const after = read.sectors.find((sector) => sector.index >= index + amount);
    if (!after) {
      // The times of a sector's samples must not depend on where a chunk happens to end, or windows would not join.
      const { sector } = SectorFindService.byIndex(index + amount);
      if (sector) last.dt = (sector.time - last.time) / (last.end - last.start);
    }
    const before = read.sectors.findLast((sector) => sector.index < index);
    const defaultDt = 1000 / ImportService.session.sampleRate;
    const chunk = ProcessMotionImportService.combine({ sectors, data: read.data }, defaultDt);
    return { ...chunk, startData: samplesOf(read, before), endData: samplesOf(read, after) };
  }

  /** A sector whose spacing tells of a pause or a jump of the clock takes `defaultDt`. */
  static combine(run: SectorRun, defaultDt: number): MotionChunk {
    for (const sector of run.sectors) if (!(sector.dt > 0 && sector.dt <= 2 * defaultDt)) sector.dt = defaultDt;
    return { ...timedSamples(run), temperature: Int8Array.from(run.sectors, (sector) => sector.temperature) };
  }
}

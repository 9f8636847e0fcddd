import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { XYDataCalc } from '../calc/xy-data.calc';
import { XYCalc } from '../calc/xy.calc';
import type { StoredCalibration } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { checkSessions } from '../calibration/check-sessions';
import { withCalibration } from '../calibration/with-calibration';
import { DeadReckoningConfig, type DeadReckoningSettings } from '../config/dead-reckoning.config';
import { CancelUtil } from '../foundation/cancel.util';
import { LogUtil } from '../foundation/log.util';
import { TimeUtil } from '../foundation/time.util';
import { OutputService, type DrOutput } from '../outputs/output.service';
import { PositionHelpService, type TimedPosition } from '../positions/position-help.service';
import type { ChunkRecord } from '../process/chunk-records';
import { ProcessDrService } from '../process/process-dr.service';
import { ProcessImportService } from '../process/process-import.service';
import { ProcessService } from '../process/process.service';
import { RunThread } from '../thread/run.thread';
import { CorrectService } from './correct.service';
import type { CorrectedDrData, PathEntries, RawDrData, SegmentResult, StoredDrData } from './dr-data';
import { DrDataProcessService } from './dr-data-process.service';
import { EvaluateService, type HeldOutCost } from './evaluate.service';
import { dropUnneeded, inWaves, missingChunks } from './missing-chunks';
import { PostProcessDrService } from './post-process-dr.service';

/** Metres by which a segment may differ from the calibration's own figure before that is logged. */
const COST_TOLERANCE = 1;

function checkCurrentSessions(): void {
  checkSessions(CalibrationState.startTime, CalibrationState.endTime, CalibrationState.current);
}

/** Gives every fix an entry of its own, also those that fall into a stretch without samples. */
function withEntryAtEveryFix(record: PathEntries): PathEntries {
  let end = 0;
  const segments = CalibrationState.positions.slice(1).flatMap((endPosition): StoredDrData[] => {
    const start = end;
    while (end < record.time.length && record.time[end] <= endPosition.time) end++;
    const entries = DrDataProcessService.cut(record, end, start);
    const isClosed = entries.time.at(-1) === endPosition.time;
    return isClosed ? [entries] : [entries, { ...DrDataProcessService.create(0), endPosition }];
  });
  return DrDataProcessService.combine(segments);
}

/**
 * Reconstructs and corrects the paths between fixes. No operation holds the library's state while it waits for
 * workers, so they may overlap one another and a calibration run.
 */
export class DeadReckoningService {
  /** The uncorrected path of each segment. `allPositions` are all fixes of the calibration, in time order. */
  static async doRaw(
    fixes: DrPositionDto[],
    allPositions: DrPositionDto[],
    calibrate: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<RawDrData[]> {
    CancelUtil.check();
    const positions = PositionHelpService.to_(fixes);
    if (positions.length === 0) return [];
    const inState = <T>(work: () => T) =>
      withCalibration(calibrate, positions, config, () => {
        ProcessDrService.ensureCache(CalibrationState.current);
        return work();
      });

    const { ranges, chunks, waves } = inState(() => {
      checkCurrentSessions();
      const lastFix = allPositions.at(-1);
      const plan = ProcessImportService.segmentChunkRanges(
        positions,
        lastFix && TimeUtil.fromString(lastFix.acquisitionTime),
      );
      // A copy, because another request may empty the cache in the meantime.
      const chunks = new Map(ProcessDrService.chunkCache);
      const { threads } = DeadReckoningConfig;
      return { ranges: plan.ranges, chunks, waves: inWaves(missingChunks(plan, chunks, threads), threads) };
    });

    const records: RawDrData[] = [];
    const first = allPositions.findIndex(({ acquisitionTime }) => acquisitionTime === positions[0].acquisitionTime);
    for (const wave of waves) {
      const computed = await inState(() => RunThread.drChunks(wave));
      inState(() => {
        wave.forEach(({ key }, i) => {
          chunks.set(key, computed[i]);
          ProcessDrService.chunkCache.set(key, computed[i]);
        });
        ProcessDrService.trimCache();
        const done = records.length;
        for (let i = done; ranges[i]?.every(({ key }) => chunks.has(key)); i++) {
          const covering = ranges[i].flatMap(({ key }) => chunks.get(key) ?? []);
          records.push(DeadReckoningService.segment(positions[i], positions[i + 1], covering, calibrate.id));
        }
        if (first >= 0) DeadReckoningService.costs(records.slice(done), first + done);
      });
      dropUnneeded(chunks, ranges.slice(records.length));
    }
    return records;
  }

  /** Closes the raw records onto the fixes, which may be fewer than those that they were made with. */
  static correct(
    fixes: DrPositionDto[],
    datas: StoredDrData[],
    calibrate: StoredCalibration,
    config?: DeadReckoningSettings,
  ): DrOutput {
    return withCalibration(calibrate, PositionHelpService.to_(fixes), config, () =>
      OutputService.do(DeadReckoningService._correct(datas), calibrate),
    );
  }

  /** How far the corrected path passes from fixes that it was not closed onto. */
  static cost2(
    fixes: DrPositionDto[],
    evalPositions: DrPositionDto[],
    datas: StoredDrData[],
    calibrate: StoredCalibration,
    config?: DeadReckoningSettings,
  ): HeldOutCost {
    const result = withCalibration(calibrate, PositionHelpService.to_(fixes), config, () =>
      DeadReckoningService._correct(datas),
    );
    const { cost, costs } = EvaluateService.do([...fixes, ...evalPositions], result);
    return { cost, costs };
  }

  /** From the recordings to the outputs in one call, with a run of fixes for each worker. */
  static async do(
    fixes: DrPositionDto[],
    calibrate: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<DrOutput> {
    const started = TimeUtil.now();
    const positions = PositionHelpService.to_(fixes);
    const records = await withCalibration(calibrate, positions, config, () => {
      checkCurrentSessions();
      CancelUtil.check();
      return RunThread.deadReckoning();
    });
    CancelUtil.check();
    return withCalibration(calibrate, positions, config, () => {
      const result = PostProcessDrService.do(records);
      if (DeadReckoningConfig.doLog) LogUtil.do(`deadReckoning in ${TimeUtil.toLog(TimeUtil.now() - started)}`);
      return OutputService.do(result, calibrate);
    });
  }

  /** The corrected path through the current fixes, in one pass on this thread. */
  static _do(): CorrectedDrData {
    return CorrectService.do(DeadReckoningService._doRaw());
  }

  private static _doRaw(): PathEntries {
    ProcessDrService.reset();
    const parts = Array.from(ProcessService.chunks(), (data) =>
      ProcessDrService.compactChunk(ProcessDrService.computeChunk(data), ProcessImportService.isDone()),
    );
    return withEntryAtEveryFix(DrDataProcessService.combine(parts));
  }

  private static _correct(datas: StoredDrData[]): SegmentResult[] {
    return PostProcessDrService.do([CorrectService.do(DrDataProcessService.combine(datas))]);
  }

  private static segment(
    startPosition: TimedPosition,
    endPosition: TimedPosition,
    chunks: ChunkRecord[],
    calibrationId: number,
  ): RawDrData {
    CalibrationState.setPositions([startPosition, endPosition]);
    ProcessDrService.reset();
    const entries = DrDataProcessService.combine(
      chunks.map((chunk, i) => ProcessDrService.compactChunk(chunk, i === chunks.length - 1)),
    );
    const reached = XYDataCalc.sum(entries.pathVector);
    XYCalc.rotate(reached, CalibrationState.optimize.angle);
    const cost = XYCalc.magnitude(XYCalc.subtract(PositionHelpService.vector(startPosition, endPosition), reached));
    return { ...entries, startPosition, endPosition, calibrationId, cost };
  }

  /** The calibration summed the same steps, so a cost that differs from its own means that something has changed. */
  private static costs(records: RawDrData[], firstSegment: number): void {
    records.forEach(({ cost }, i) => {
      const difference = Math.abs(cost - CalibrationState.optimize.costs[firstSegment + i]);
      if (difference > COST_TOLERANCE)
        LogUtil.do(`Cost difference in data ${firstSegment + i}: ${difference.toFixed(1)}m`);
    });
  }
}

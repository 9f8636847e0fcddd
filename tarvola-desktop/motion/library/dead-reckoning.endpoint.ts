import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { CalibrateService } from './calibration/calibrate.service';
import type { Calibrated, CalibrationRecord, SampleRecord, StoredCalibration } from './calibration/calibration-result';
import type { AccOffsetSettings } from './config/acc-offset.config';
import type { DeadReckoningSettings } from './config/dead-reckoning.config';
import { CancelUtil } from './foundation/cancel.util';
import { LogUtil, type Logger } from './foundation/log.util';
import type { DrOutput } from './outputs/output.service';
import { DeadReckoningService } from './paths/dead-reckoning.service';
import type { RawDrData, SegmentResult, StoredDrData } from './paths/dr-data';
import { EvaluateService, type Evaluation, type HeldOutCost } from './paths/evaluate.service';
import { ProcessDrService } from './process/process-dr.service';
import { ProcessLoadService } from './process/process-load.service';
import { AccOffsetService, type AccOffsetResult } from './sampling/acc-offset.service';
import { RunThread } from './thread/run.thread';

function correctionOf(calibration: StoredCalibration, config: DeadReckoningSettings = {}) {
  return Object.keys(config).length > 0 ? config : calibration.correctionConfig;
}

/**
 * The shell's way into the library for calibration, dead reckoning and the control of a run.
 * Only one `calibrate` or `sample` may run at a time; everything else can be called at any moment.
 */
export class DeadReckoningEndpoint {
  /** One result for each `timeWindow` of the record's settings. */
  static calibrate<Stored extends CalibrationRecord>(
    positions: DrPositionDto[],
    calibration: Stored,
  ): Promise<Calibrated<Stored>[]> {
    return CalibrateService.do(positions, calibration);
  }

  static sample(positions: DrPositionDto[], calibration: CalibrationRecord): Promise<SampleRecord> {
    return CalibrateService.sample(positions, calibration);
  }

  static accOffsets(session: MotionSessionDto, config: AccOffsetSettings): Promise<AccOffsetResult[]> {
    return AccOffsetService.do(session, config);
  }

  /** The uncorrected path of each segment of `positions`, which are a run of `allPositions`. */
  static deadReckoningData(
    positions: DrPositionDto[],
    allPositions: DrPositionDto[],
    calibration: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<RawDrData[]> {
    return DeadReckoningService.doRaw(positions, allPositions, calibration, config);
  }

  static deadReckoning(
    positions: DrPositionDto[],
    calibration: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<DrOutput> {
    return DeadReckoningService.do(positions, calibration, config);
  }

  /** Without settings, those of the calibration's `correctionConfig` apply. */
  static async correct(
    positions: DrPositionDto[],
    datas: StoredDrData[],
    calibration: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<DrOutput> {
    return DeadReckoningService.correct(positions, datas, calibration, correctionOf(calibration, config));
  }

  /** Corrects like `correct`, and measures the path against `evalPositions`. */
  static async cost2(
    positions: DrPositionDto[],
    evalPositions: DrPositionDto[],
    datas: StoredDrData[],
    calibration: StoredCalibration,
    config?: DeadReckoningSettings,
  ): Promise<HeldOutCost> {
    return DeadReckoningService.cost2(positions, evalPositions, datas, calibration, correctionOf(calibration, config));
  }

  static async evaluate(
    positions: DrPositionDto[],
    result: SegmentResult[],
    output?: DeadReckoningSettings['output'],
  ): Promise<Evaluation> {
    return EvaluateService.do(positions, result, output);
  }

  /** Stops the run at its next step on this thread; jobs in workers finish. */
  static cancel(): void {
    CancelUtil.isCanceling = true;
  }

  static isCanceling(): boolean {
    return CancelUtil.isCanceling;
  }

  static resetCancel(): void {
    CancelUtil.isCanceling = false;
  }

  static clearCache(): void {
    ProcessDrService.chunkCache.clear();
    ProcessLoadService.clearCache();
  }

  /** Jobs in flight fail at once. The next job starts fresh workers. */
  static terminateWorkers(): Promise<void> {
    DeadReckoningEndpoint.clearCache();
    return RunThread.terminateAll();
  }

  static setLogger(logger: Logger): void {
    LogUtil.setLogger(logger);
  }
}

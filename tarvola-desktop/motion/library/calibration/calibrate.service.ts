/*
 * Splits a list of fixes into windows and calibrates them one after another. For each window `set`
 * fills the shared `CalibrationState` and the live settings, `fit` runs the steps whose results
 * are still needed, and `finished` gathers what they left behind into a new record. All of this is
 * static state of the thread, so two runs must not overlap, and `do` and `sample` both end with
 * `unset`, even after an error.
 */
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { AttitudeService } from '../attitude/attitude.service';
import { AttitudeConfig } from '../config/attitude.config';
import { CalibrateConfig } from '../config/calibrate.config';
import { ConfigService } from '../config/config.service';
import { LocalConfig } from '../config/local.config';
import { CancelUtil } from '../foundation/cancel.util';
import { AttitudeTypeEnum, ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import { OptimizeService } from '../optimize/optimize.service';
import { PositionHelpService, type TimedPosition } from '../positions/position-help.service';
import { ProcessLoadService } from '../process/process-load.service';
import { SampleService } from '../sampling/sample.service';
import { RunThread } from '../thread/run.thread';
import type { Calibrated, CalibrationRecord, SampleRecord } from './calibration-result';
import { CalibrationState } from './calibration-state';
import { checkSessions } from './check-sessions';
import { LoadService } from './load.service';
import { withCalibration } from './with-calibration';

/** Makes the window of an earlier run the start of the search, by writing it into the record's own settings. */
function reuseAttitude({ attitude, config }: CalibrationRecord): void {
  const { roll, pitch } = config?.attitude ?? {};
  // Both axes must be present in the record's settings; otherwise they stay untouched and the
  // search starts from the configured ranges.
  if (!attitude || !roll || !pitch) return;
  for (const axis of Object.values(AttitudeTypeEnum)) {
    // Only the limits are replaced, so the step settings stay. This writes into the caller's
    // record and has to happen before `ConfigService.set` merges those settings into the live
    // ones.
    Object.assign({ roll, pitch }[axis], { min: attitude[axis].min, max: attitude[axis].max });
  }
}

/** Read-only, because assigning an inherited static would make a second copy. */
const ReadableState: Readonly<typeof CalibrationState> & (new () => object) = CalibrationState;

/** The calibration run, one at a time. Its steps take the state from `CalibrationState`, and so need not import the run. */
export class CalibrateService extends ReadableState {
  static readonly checkSessions = checkSessions;

  /** One result for each window of about the configured duration. */
  static async do<Stored extends CalibrationRecord>(
    fixes: DrPositionDto[],
    record: Stored,
  ): Promise<Calibrated<Stored>[]> {
    // No state is set yet, so the record's settings are applied just long enough to read the
    // duration; a record without its own `timeWindow` gives the default.
    const timeWindow = withCalibration(record, [], undefined, () => CalibrateConfig.timeWindow);
    const results: Calibrated<Stored>[] = [];
    try {
      for (const positions of PositionHelpService.split(PositionHelpService.to_(fixes), timeWindow)) {
        TimeUtil.startTimer();
        // Each window starts from the record as given, not from the result of the window before.
        CalibrateService.set(positions, record);
        await CalibrateService.fit();
        results.push(CalibrateService.finished(record));
      }
      return results;
    } finally {
      CalibrateService.unset();
    }
  }

  /** Samples all fixes as one window, whether the record has a sample or not. */
  static async sample(fixes: DrPositionDto[], record: CalibrationRecord): Promise<SampleRecord> {
    if (fixes.length === 0) throw ErrorEnum.NO_USED_POSITIONS;
    try {
      CalibrateService.set(PositionHelpService.to_(fixes), record);
      await RunThread.sampleDo();
      // The value is read before `finally` clears the state.
      return SampleService.record;
    } finally {
      CalibrateService.unset();
    }
  }

  /**
   * The session check can throw after the positions are stored, so a caller has to `unset` even
   * when this fails.
   */
  static set(positions: TimedPosition[], record: CalibrationRecord): void {
    CalibrationState.setPositions(positions);
    checkSessions(CalibrationState.startTime, CalibrationState.endTime, record);
    reuseAttitude(record);
    // A shallow copy, so that fields which the steps add or delete do not change the caller's
    // record.
    CalibrationState.result = {
      ...record,
      ...PositionHelpService.dates(positions),
      numberOfPositions: positions.length,
    };
    // `fit` leaves the zoom multiplied, so the next window would otherwise start at the wrong
    // level.
    CalibrationState.zoom = 1;
    // Needs `result`: it merges that `config` into the live settings and then replaces it with the
    // complete effective copy, which `finished` returns.
    ConfigService.set();
    AttitudeService.set();
    OptimizeService.set();
  }

  static unset(): void {
    CalibrateService.clearState();
    RunThread.clearWorkersMemory();
  }

  /** Forgets the calibration with its grids and its settings, whose time shifts must not reach a chart. */
  static clearState(): void {
    CalibrationState.setPositions([]);
    CalibrationState.result = undefined;
    CalibrationState.zoom = 1;
    AttitudeService.unset();
    OptimizeService.unset();
    LoadService.unset();
    ProcessLoadService.clearCache();
    ConfigService.reset();
  }

  static log(title: string): void {
    if (CalibrateConfig.doLog) TimeUtil.log(title);
  }

  private static async fit(): Promise<void> {
    const result = CalibrationState.current;
    const step = async (title: string, work: () => Promise<void>) => {
      // Cancelling is checked here only before a step starts.
      CancelUtil.check();
      await work();
      CalibrateService.log(title);
    };
    if (!result.sample) await step('Sample', RunThread.sampleDo);
    // Without the delete, offsets stored by an earlier run would stay in the result although the
    // setting is off.
    if (!LocalConfig.enabled) delete result.locals;
    else if (!result.locals) await step('Local', RunThread.local);

    // The first level counts too: a `count` of 2 gives 3 levels, and with a `factor` of 6 they run
    // at zoom 1, 6 and 36.
    const levels = AttitudeConfig.zoom.count + 1;
    const lastLevel = AttitudeConfig.enabled ? levels : 1;
    for (let level = 1; level <= lastLevel; level++) {
      // Loading adds to the cells, so each level needs a grid of zeros, sized for its own window.
      LoadService.set();
      await step(`Load ${level}/${levels}`, () => RunThread.load(level === lastLevel));
      await step(`Attitude ${level}/${levels}`, RunThread.attitudeParent);
      CalibrationState.zoom *= AttitudeConfig.zoom.factor;
    }
  }

  /**
   * Takes `locals` out of the stored record first, so that old ones cannot return through the
   * spread when this run has none.
   */
  private static finished<Stored extends CalibrationRecord>({
    locals: _earlier,
    ...carried
  }: Stored): Calibrated<Stored> {
    // The `optimize` getter throws when the attitude step has left no result, so an incomplete
    // record is never returned.
    const { current, positions, optimize } = CalibrationState;
    const { config = {}, locals } = current;
    return {
      ...carried,
      ...PositionHelpService.dates(positions),
      numberOfPositions: positions.length,
      config,
      sample: SampleService.record,
      ...(locals && { locals }),
      attitude: AttitudeService.window,
      optimize,
      cost: optimize.cost,
    };
  }
}

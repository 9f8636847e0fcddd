import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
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
import type {
  Calibrated,
  CalibrationRecord,
  CalibrationResult,
  OptimizeRecord,
  SampleRecord,
} from './calibration-result';
import { LoadService } from './load.service';
import { withCalibration } from './with-calibration';

const SESSION_TOLERANCE = 1000;

function covers(session: MotionSessionDto | undefined, startTime: number, endTime: number): boolean {
  if (!session) return false;
  const [start, end] = [session.startDate, session.endDate].map(TimeUtil.fromString);
  return start - SESSION_TOLERANCE <= startTime && end + SESSION_TOLERANCE >= endTime;
}

/** Makes the window of an earlier run the start of the search, by writing it into the record's own settings. */
function reuseAttitude({ attitude, config }: CalibrationRecord): void {
  const { roll, pitch } = config?.attitude ?? {};
  if (!attitude || !roll || !pitch) return;
  for (const axis of Object.values(AttitudeTypeEnum)) {
    Object.assign({ roll, pitch }[axis], { min: attitude[axis].min, max: attitude[axis].max });
  }
}

/** The calibration run, and the calibration that this thread is working with. One run at a time. */
export class CalibrateService {
  /** The fixes of the running window; in a worker, those of the job. */
  static positions: TimedPosition[] = [];
  static result?: CalibrationResult;
  static startTime = 0;
  static endTime = 0;
  /** 1 at the first zoom level of the attitude search. */
  static zoom = 1;

  /** `result`, for code that only runs while there is one. */
  static get current(): CalibrationResult {
    if (!CalibrateService.result) throw ErrorEnum.INVALID_CALIBRATION;
    return CalibrateService.result;
  }

  /** The speed factors and the angle, for code that needs a finished calibration. */
  static get optimize(): OptimizeRecord {
    const { optimize } = CalibrateService.current;
    if (!optimize) throw ErrorEnum.INVALID_CALIBRATION;
    return optimize;
  }

  /** One result for each window of about the configured duration. */
  static async do<Stored extends CalibrationRecord>(
    fixes: DrPositionDto[],
    record: Stored,
  ): Promise<Calibrated<Stored>[]> {
    const timeWindow = withCalibration(record, [], undefined, () => CalibrateConfig.timeWindow);
    const results: Calibrated<Stored>[] = [];
    try {
      for (const positions of PositionHelpService.split(PositionHelpService.to_(fixes), timeWindow)) {
        TimeUtil.startTimer();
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
      return SampleService.record;
    } finally {
      CalibrateService.unset();
    }
  }

  static checkSessions(startTime: number, endTime: number, { accSession, magSession }: CalibrationRecord): void {
    if (!covers(accSession, startTime, endTime)) throw ErrorEnum.NO_ACC_DATA_SESSION;
    if (!covers(magSession, startTime, endTime)) throw ErrorEnum.NO_MAG_DATA_SESSION;
  }

  static set(positions: TimedPosition[], record: CalibrationRecord): void {
    CalibrateService.setPositions(positions);
    CalibrateService.checkSessions(CalibrateService.startTime, CalibrateService.endTime, record);
    reuseAttitude(record);
    CalibrateService.result = {
      ...record,
      ...PositionHelpService.dates(positions),
      numberOfPositions: positions.length,
    };
    CalibrateService.zoom = 1;
    ConfigService.set();
    AttitudeService.set();
    OptimizeService.set();
  }

  static unset(): void {
    CalibrateService.clearState();
    RunThread.clearWorkersMemory();
  }

  static setPositions(positions: TimedPosition[]): void {
    const { startTime, endTime } = TimeUtil.startEnd(positions.length > 0 ? positions : [0]);
    CalibrateService.positions = positions;
    CalibrateService.startTime = startTime;
    CalibrateService.endTime = endTime;
  }

  /** Forgets the calibration with its grids and its settings, whose time shifts must not reach a chart. */
  static clearState(): void {
    CalibrateService.setPositions([]);
    CalibrateService.result = undefined;
    CalibrateService.zoom = 1;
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
    const result = CalibrateService.current;
    const step = async (title: string, work: () => Promise<void>) => {
      CancelUtil.check();
      await work();
      CalibrateService.log(title);
    };
    if (!result.sample) await step('Sample', RunThread.sampleDo);
    if (!LocalConfig.enabled) delete result.locals;
    else if (!result.locals) await step('Local', RunThread.local);

    const levels = AttitudeConfig.zoom.count + 1;
    const lastLevel = AttitudeConfig.enabled ? levels : 1;
    for (let level = 1; level <= lastLevel; level++) {
      LoadService.set();
      await step(`Load ${level}/${levels}`, () => RunThread.load(level === lastLevel));
      await step(`Attitude ${level}/${levels}`, RunThread.attitudeParent);
      CalibrateService.zoom *= AttitudeConfig.zoom.factor;
    }
  }

  private static finished<Stored extends CalibrationRecord>({
    locals: _earlier,
    ...carried
  }: Stored): Calibrated<Stored> {
    const { current, positions, optimize } = CalibrateService;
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

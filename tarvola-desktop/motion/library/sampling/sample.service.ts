/*
 * Building and reading the sample record meet in `CalibrationState.current`. `do` fits the planes
 * over the whole span, then the offsets for each time window or power cycle, and stores them there
 * together. The lookups read that record and lay the manual corrections over what they return, so
 * they throw until a record with at least one offset exists.
 */
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import type { OffsetRecord, Planes, SampleRecord, SensorOffsets } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { SampleConfig } from '../config/sample.config';
import { DegUtil } from '../foundation/deg.util';
import { ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { TimeWindow } from '../foundation/types';
import { SampleFiles } from '../outputs/sample-files';
import { SampleImportService } from '../surveys/sample-import.service';
import { GetThread } from '../thread/get.thread';
import { RunThread } from '../thread/run.thread';
import { lookupOffset } from './offset-lookup';
import { offsetRecord } from './offset-record';
import { doPowerCycleSplits } from './power-cycle-sampling';
import { fitAcc, fitMag, magAngle, tiltPlane, withOffsets } from './sensor-fits';

/** Each manual angle turns two of the vectors about the third, in this order. */
const manualTurns = [
  { angle: 'pitch', axis: 'rollPlane', turned: ['pitchPlane', 'downVector'] },
  { angle: 'roll', axis: 'pitchPlane', turned: ['rollPlane', 'downVector'] },
  { angle: 'yaw', axis: 'downVector', turned: ['pitchPlane', 'rollPlane'] },
] as const;

/** Fits the sensor offsets and the mounting planes of the current calibration, and looks them up afterwards. */
export class SampleService {
  static get record(): SampleRecord {
    const { sample } = CalibrationState.current;
    // An empty list is refused like a missing record, because the lookup reads its first entry.
    if (!sample?.offsets.length) throw ErrorEnum.INVALID_CALIBRATION;
    return sample;
  }

  /** Builds the sample record of the current result. */
  static async do(): Promise<SampleRecord> {
    const { current, startTime, endTime } = CalibrationState;
    // Comes before the windows because, with export on, it calls `SampleFiles.clear`, and the
    // windows export their samples after that.
    const planes = SampleService.global();
    const windows = TimeUtil.splitWindow(startTime, endTime, SampleConfig.time.window, SampleConfig.time.step);
    // For power cycles the first window serves the magnetometer alone; the cycles themselves are
    // sought in the whole span.
    const offsets = SampleConfig.powerCycle.enable
      ? doPowerCycleSplits(windows[0])
      : await SampleService.normalSplits(windows);
    current.sample = { ...planes, offsets };
    return current.sample;
  }

  static doSingle(startTime: number, endTime: number): OffsetRecord {
    const time = TimeUtil.mid(startTime, endTime);
    const raw = SampleImportService.do(startTime, endTime);
    if (SampleConfig.doExport) SampleFiles.rawSample(raw, time);
    const acc = fitAcc(raw.staticAcc, raw.vedba);
    const mag = fitMag(raw);
    // The angle is measured between corrected vectors, so both offsets have to be fitted before
    // it.
    const corrected = withOffsets(raw, acc.accOffset, mag.magOffset);
    if (SampleConfig.doExport) SampleFiles.sample(corrected, time);
    return offsetRecord(acc, mag, magAngle(corrected), [startTime, endTime]);
  }

  static findOffset(time: number, includeManual = true): SensorOffsets {
    const found = lookupOffset(SampleService.record.offsets, time);
    const { addAcc, addMag } = SampleConfig.manual;
    if (!includeManual) return found;
    // Manual offsets come on top of the fitted ones, in a new object that leaves the stored record
    // as it was; the radii, angle and scale pass through.
    return {
      ...found,
      accOffset: addAcc.enabled ? XYZCalc.add(found.accOffset, addAcc.offset) : found.accOffset,
      magOffset: addMag.enabled ? XYZCalc.add(found.magOffset, addMag.offset) : found.magOffset,
    };
  }

  /** The fitted planes, turned by the manual angles. */
  static planes(): Planes {
    const { rollPlane, pitchPlane, downVector } = SampleService.record;
    // A fresh object, since the loop assigns to its keys and would otherwise overwrite the stored
    // planes.
    const planes = { rollPlane, pitchPlane, downVector };
    const { addPlaneAngle } = SampleConfig.manual;
    for (const { angle, axis, turned } of addPlaneAngle.enabled ? manualTurns : []) {
      const radians = DegUtil.toRadian(addPlaneAngle[angle]);
      // The axis is read from `planes`, not from the record, so it carries the earlier turns. It
      // is not among the vectors being turned and thus stays put for both.
      if (radians) for (const key of turned) planes[key] = XYZCalc.rotateVector(planes[key], planes[axis], radians);
    }
    return planes;
  }

  /** The planes of the whole span. */
  private static global(): Omit<SampleRecord, 'offsets'> {
    // The offset fitted here centres the samples for the plane fit and is not kept.
    const { staticAcc, vedba } = SampleImportService.acc(CalibrationState.startTime, CalibrationState.endTime);
    const planes = tiltPlane(XYZDataCalc.add(staticAcc, fitAcc(staticAcc, vedba).accOffset), vedba);
    if (SampleConfig.doExport) {
      SampleFiles.clear();
      SampleFiles.plane(planes.pitchPlane);
      SampleFiles.vector(planes.downVector);
    }
    return planes;
  }

  private static async normalSplits(windows: TimeWindow[]): Promise<OffsetRecord[]> {
    // The negated test also sends an undefined or NaN thread count this way, where the windows are
    // fitted in turn.
    if (!(SampleConfig.threads > 0)) return windows.map((window) => SampleService.doSingle(...window));
    const offsets = await RunThread.sample(GetThread.sample(windows));
    // The lookup takes the first and last records as the ends of the span, so the list must ascend
    // in whatever order the threads' results arrive.
    return offsets.sort((a, b) => a.time - b.time);
  }
}

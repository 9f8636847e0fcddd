import type { Vector3 } from '#common/records/geometry';
import { FloatCalc } from '../calc/float.calc';
import { splitVedba } from '../calc/split-vedba';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { CalibrateService } from '../calibration/calibrate.service';
import type { SensorOffsets } from '../calibration/calibration-result';
import { LocalService } from '../calibration/local.service';
import { CalibrateConfig } from '../config/calibrate.config';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { ProcessConfig } from '../config/process.config';
import { ArrayUtil } from '../foundation/array.util';
import { ErrorEnum, VedbaModeEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { XY, XYZ } from '../foundation/types';
import { SampleService } from '../sampling/sample.service';
import type { ChunkInput, ProcessedChunk } from './chunk-records';
import { ProcessImportService } from './process-import.service';
import { rollCorrection } from './roll-correction';

function nothingProcessed(time: Float64Array): ProcessedChunk {
  const [vedba, avVedba, roll, pitch] = ArrayUtil.N(0, 4);
  return { time, vedba, avVedba, roll, pitch, distanceVector: ArrayUtil.XY(0), heading: ArrayUtil.XY(0) };
}

/** Turns the samples of a chunk into activity, attitude, heading and steps. It uses up the chunk's lists. */
export class ProcessService {
  /** Reads the span of the current fixes from end to end. One pass at a time on a thread. */
  static *chunks(): Generator<ChunkInput> {
    ProcessImportService.start(CalibrateService.startTime, CalibrateService.endTime);
    while (!ProcessImportService.isDone()) yield ProcessImportService.next();
  }

  static do(data: ChunkInput): ProcessedChunk {
    if (data.time.length === 0) return nothingProcessed(data.time);
    const { time, acc, mag, startAcc, endAcc, accRadius, magScale } = ProcessService.offset(data);
    const { dt, attitudeWindow, headingWindow, velocitorWindow } = ProcessService.window(time);
    const vedba = ProcessService.vedba(acc, dt, accRadius, startAcc, endAcc);

    const staticAcc = XYZDataCalc.movingAverage(acc, attitudeWindow, startAcc, endAcc);
    const { rollPlane, pitchPlane, downVector } = rollCorrection(vedba, staticAcc);
    const roll = XYZDataCalc.attitude(staticAcc, downVector, rollPlane);
    const pitch = XYZDataCalc.attitude(staticAcc, downVector, pitchPlane);

    const isSameWindow = FloatCalc.halfWindow(headingWindow) === FloatCalc.halfWindow(attitudeWindow);
    const level = isSameWindow ? staticAcc : XYZDataCalc.movingAverage(acc, headingWindow, startAcc, endAcc);
    const heading = XYZDataCalc.headings(level, mag, pitchPlane, magScale);

    const avVedba = FloatCalc.movingAverage(vedba, velocitorWindow);
    const steps = DeadReckoningConfig.stats.enabled ? ArrayUtil.copyXY(heading) : heading;
    const distanceVector = ProcessService.distanceVector(steps, vedba, time);
    return { time, vedba, avVedba, distanceVector, roll, pitch, heading };
  }

  /** Adds the offsets that hold in the middle of the chunk. */
  static offset(data: ChunkInput, includeManual = true): ChunkInput & SensorOffsets {
    const { startTime, endTime } = TimeUtil.startEnd(data.time);
    const offsets = SampleService.findOffset(TimeUtil.mid(startTime, endTime), includeManual);
    return { ...offsets, ...ProcessService.addOffset(data, offsets.magOffset, offsets.accOffset) };
  }

  static addOffset(data: ChunkInput, magOffset: Vector3, accOffset: Vector3): ChunkInput {
    const { time, acc, mag, startAcc, endAcc } = data;
    for (const samples of [acc, startAcc, endAcc]) if (samples) XYZDataCalc.add(samples, accOffset);
    XYZDataCalc.add(mag, magOffset);
    if (!CalibrateService.current.locals?.length) return data;
    for (let i = 0; i < time.length; i++) {
      const local = LocalService.findOffset(time[i]);
      for (let axis = 0; local && axis < 3; axis++) mag[axis][i] += local[axis];
    }
    return data;
  }

  /** The mean sample interval, and the lengths of the moving averages in samples. */
  static window(time: Float64Array) {
    const dt = TimeUtil.delta(time);
    const { heading, velocitor, attitude } = ProcessConfig.movingTimeWindow;
    return { dt, headingWindow: heading / dt, velocitorWindow: velocitor / dt, attitudeWindow: attitude / dt };
  }

  static vedba(acc: XYZ, dt: number, radius: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
    const { vedbaMode } = ProcessConfig;
    if (vedbaMode === VedbaModeEnum.SPLIT) return splitVedba(acc, dt, startAcc, endAcc);
    if (vedbaMode === VedbaModeEnum.NORMAL) return ProcessService.normalVedba(acc, dt, startAcc, endAcc);
    if (vedbaMode === VedbaModeEnum.RADIUS) return ProcessService.radiusVedba(acc, radius);
    throw `${ErrorEnum.INVALID_CALIBRATION}: unknown vedbaMode ${String(vedbaMode)}`;
  }

  static normalVedba(acc: XYZ, dt: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
    const window = ProcessConfig.movingTimeWindow.vedba.normal / dt;
    return XYZDataCalc.vedbas(acc, XYZDataCalc.movingAverage(acc, window, startAcc, endAcc));
  }

  /** Signed: negative inside the sphere. */
  static radiusVedba(acc: XYZ, radius: number): Float32Array {
    return XYZDataCalc.distanceToSphere(acc, radius);
  }

  /** Scales the headings, in place, by VeDBA and the seconds since the sample before. */
  static distanceVector(heading: XY, vedba: Float32Array, time: Float64Array): XY {
    const [x, y] = heading;
    for (const { start, end } of CalibrateConfig.ignoreMovement) {
      if (!start || !end) continue;
      const [from, to] = [start, end].map(TimeUtil.fromString);
      for (let i = 0; i < time.length; i++) if (time[i] >= from && time[i] <= to) x[i] = y[i] = 0;
    }
    for (let i = 0; i < time.length; i++) {
      const length = (vedba[i] * (i > 0 ? time[i] - time[i - 1] : time[1] - time[0])) / 1000;
      x[i] *= length;
      y[i] *= length;
    }
    return heading;
  }
}

/*
 * Corrects a chunk's samples and derives from them what the passes share. `do` adds the offsets,
 * measures activity, averages the acceleration and settles the mounting planes; `heading`,
 * `attitude`, `stepLengths` and `distanceVector` then work from its answer. The offsets are added
 * in place and several results live in lists shared by all chunks, so a chunk can go through once
 * only and must be finished with before the next.
 */
import type { Vector3 } from '#common/records/geometry';
import { FloatCalc } from '../calc/float.calc';
import { splitVedba } from '../calc/split-vedba';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import type { SensorOffsets } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { LocalService } from '../calibration/local.service';
import { CalibrateConfig } from '../config/calibrate.config';
import { ProcessConfig } from '../config/process.config';
import { ArrayUtil } from '../foundation/array.util';
import { ErrorEnum, VedbaModeEnum } from '../foundation/enums';
import { reusedList, reusedXYZ } from '../foundation/reused-lists';
import { TimeUtil } from '../foundation/time.util';
import type { XY, XYZ } from '../foundation/types';
import { SampleService } from '../sampling/sample.service';
import type { ChunkInput, SmoothedChunk } from './chunk-records';
import { ProcessImportService } from './process-import.service';
import { rollCorrection } from './roll-correction';

/**
 * One list for each result that has to exist beside the others: `vedba` is still needed after
 * `avVedba` is made from it, and `staticAcc` and `level` go out together.
 */
const vedbaList = reusedList<Float32Array>(Float32Array);
const avVedbaList = reusedList<Float32Array>(Float32Array);
const attitudeMeans = reusedXYZ();
const headingMeans = reusedXYZ();

function nothingSmoothed({ time, acc, mag }: ChunkInput): SmoothedChunk {
  const [vedba, avVedba] = ArrayUtil.N(0, 2);
  return { time, vedba, avVedba, staticAcc: acc, level: acc, mag, planes: SampleService.planes() };
}

/** Turns the samples of a chunk into activity, attitude, heading and steps. It uses up the chunk's lists. */
export class ProcessService {
  /** Reads the span of the current fixes from end to end. One pass at a time on a thread. */
  static *chunks(): Generator<ChunkInput> {
    // A generator runs nothing until its first value is asked for, so the span is read from the
    // state at that moment and not when `chunks` is called.
    ProcessImportService.start(CalibrationState.startTime, CalibrationState.endTime);
    while (!ProcessImportService.isDone()) yield ProcessImportService.next();
  }

  /** The part that every pass needs. Attitudes and steps follow from it, each where it is wanted. */
  static do(data: ChunkInput): SmoothedChunk {
    if (data.time.length === 0) return nothingSmoothed(data);
    const { time, acc, mag, startAcc, endAcc, accRadius, magScale } = ProcessService.offset(data);
    const { dt, attitudeWindow, headingWindow, velocitorWindow } = ProcessService.window(time);
    const vedba = ProcessService.vedba(acc, dt, accRadius, startAcc, endAcc);

    const staticAcc = XYZDataCalc.movingAverage(acc, attitudeWindow, startAcc, endAcc, attitudeMeans(time.length));
    // Needs the activity and the static acceleration, and must come before any heading or
    // attitude, which are all measured against these planes.
    const planes = rollCorrection(vedba, staticAcc);

    // Windows with the same half width give the same average, so the second one is saved. `level`
    // and `staticAcc` are then the same lists, and changing one in place would change the other.
    const isSameWindow = FloatCalc.halfWindow(headingWindow) === FloatCalc.halfWindow(attitudeWindow);
    const level = isSameWindow
      ? staticAcc
      : XYZDataCalc.movingAverage(acc, headingWindow, startAcc, endAcc, headingMeans(time.length));
    const avVedba = FloatCalc.movingAverage(vedba, velocitorWindow, avVedbaList(time.length));
    return { time, vedba, avVedba, staticAcc, level, mag, magScale, planes };
  }

  /** Unit vectors. */
  static heading({ level, mag, magScale, planes }: SmoothedChunk): XY {
    return XYZDataCalc.headings(level, mag, planes.pitchPlane, magScale);
  }

  /** The step of each sample along its heading. */
  static distanceVector({ level, mag, magScale, planes }: SmoothedChunk, lengths: Float32Array): XY {
    return XYZDataCalc.headings(level, mag, planes.pitchPlane, magScale, lengths);
  }

  /** In radians. */
  static attitude({ staticAcc, planes }: SmoothedChunk): Record<'roll' | 'pitch', Float32Array> {
    return {
      roll: XYZDataCalc.attitude(staticAcc, planes.downVector, planes.rollPlane),
      pitch: XYZDataCalc.attitude(staticAcc, planes.downVector, planes.pitchPlane),
    };
  }

  /** Adds the offsets that hold in the middle of the chunk. */
  static offset(data: ChunkInput, includeManual = true): ChunkInput & SensorOffsets {
    const { startTime, endTime } = TimeUtil.startEnd(data.time);
    const offsets = SampleService.findOffset(TimeUtil.mid(startTime, endTime), includeManual);
    return { ...offsets, ...ProcessService.addOffset(data, offsets.magOffset, offsets.accOffset) };
  }

  static addOffset(data: ChunkInput, magOffset: Vector3, accOffset: Vector3): ChunkInput {
    const { time, acc, mag, startAcc, endAcc } = data;
    // The neighbouring sectors need the offset too, or the moving averages would mix corrected and
    // uncorrected samples at the chunk's edges.
    for (const samples of [acc, startAcc, endAcc]) if (samples) XYZDataCalc.add(samples, accOffset);
    XYZDataCalc.add(mag, magOffset);
    if (!CalibrationState.current.locals?.length) return data;
    // Local offsets are looked up for each sample and not once for the chunk, since they may
    // change within it. They come on top of the general offset; where there is none, the sample
    // stays as it is.
    for (let i = 0; i < time.length; i++) {
      const local = LocalService.findOffset(time[i]);
      for (let axis = 0; local && axis < 3; axis++) mag[axis][i] += local[axis];
    }
    return data;
  }

  /** The mean sample interval, and the lengths of the moving averages in samples. */
  static window(time: Float64Array) {
    // An interval of 40 and a heading window of 2000 give 50 samples. The lengths are not rounded
    // and may be fractions.
    const dt = TimeUtil.delta(time);
    const { heading, velocitor, attitude } = ProcessConfig.movingTimeWindow;
    return { dt, headingWindow: heading / dt, velocitorWindow: velocitor / dt, attitudeWindow: attitude / dt };
  }

  /** The next call may overwrite the answer. */
  static vedba(acc: XYZ, dt: number, radius: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
    // Only the radius mode uses `radius`, and only the other two look at the neighbouring sectors.
    // An unknown mode throws a string that begins with the error code.
    const { vedbaMode } = ProcessConfig;
    if (vedbaMode === VedbaModeEnum.SPLIT) return splitVedba(acc, dt, startAcc, endAcc, vedbaList(acc[0].length));
    if (vedbaMode === VedbaModeEnum.NORMAL) return ProcessService.normalVedba(acc, dt, startAcc, endAcc);
    if (vedbaMode === VedbaModeEnum.RADIUS) return ProcessService.radiusVedba(acc, radius);
    throw `${ErrorEnum.INVALID_CALIBRATION}: unknown vedbaMode ${String(vedbaMode)}`;
  }

  /**
   * The moving average stands for gravity, and what the samples deviate from it is the movement.
   */
  static normalVedba(acc: XYZ, dt: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
    const window = ProcessConfig.movingTimeWindow.vedba.normal / dt;
    return XYZDataCalc.vedbas(acc, XYZDataCalc.movingAverage(acc, window, startAcc, endAcc));
  }

  /** Signed: negative inside the sphere. */
  static radiusVedba(acc: XYZ, radius: number): Float32Array {
    return XYZDataCalc.distanceToSphere(acc, radius);
  }

  /** In g·s: VeDBA times the seconds since the sample before, and 0 where movement is to be ignored. */
  static stepLengths({ time, vedba }: SmoothedChunk): Float32Array {
    const lengths = new Float32Array(time.length);
    // The first sample has none before it and borrows the interval to the second, so a chunk that
    // is not empty needs at least two samples; `readChunk` sees to that. A VeDBA of 0.5 over 40 ms
    // gives 0.02. A negative value from the radius mode stays negative and makes a step against
    // the heading.
    if (time.length > 0) lengths[0] = vedba[0] * (time[1] - time[0]) * 0.001;
    for (let i = 1; i < time.length; i++) lengths[i] = vedba[i] * (time[i] - time[i - 1]) * 0.001;
    // Both ends of a span are included, and a span that lacks one is passed over. Only the lengths
    // become 0; the samples keep their place, so the lists still match.
    for (const { start, end } of CalibrateConfig.ignoreMovement) {
      if (!start || !end) continue;
      const [from, to] = [start, end].map(TimeUtil.fromString);
      for (let i = 0; i < time.length; i++) if (time[i] >= from && time[i] <= to) lengths[i] = 0;
    }
    return lengths;
  }
}

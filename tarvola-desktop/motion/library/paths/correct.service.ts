/*
 * Bends a path of displacements onto the fixes and turns it into degrees, one segment after
 * another. The whole path is first rotated by the calibration's angle; each segment is then
 * scaled, turned and closed as far as the settings enable it. Fixes, angle and settings are read
 * from shared static state, which the caller must have set up. The work is done in place on slices
 * of the record, so these must share its memory, and a record cannot be corrected twice.
 */
import { CoordinateCalc } from '../calc/coordinate.calc';
import { FloatCalc } from '../calc/float.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import { FULL_TURN, XYCalc } from '../calc/xy.calc';
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { ArrayUtil } from '../foundation/array.util';
import type { BigXY, Vector2 } from '../foundation/types';
import { PositionHelpService, type TimedPosition } from '../positions/position-help.service';
import type { CorrectedDrData, PathEntries } from './dr-data';
import { DrDataProcessService } from './dr-data-process.service';

/**
 * Below this length the percentage would be huge or infinite, so a path that hardly moved is not
 * scaled.
 */
const SHORTEST_SCALABLE = 1e-7;

const limited = (value: number, limit: number) => Math.min(limit, Math.max(-limit, value));

function correctVelocitor({ pathVector, distance }: PathEntries, target: Vector2): void {
  const length = XYCalc.magnitude(XYDataCalc.sum(pathVector));
  if (length <= SHORTEST_SCALABLE) return;
  const percent = (100 * XYCalc.magnitude(target)) / length - 100;
  // With a path of 100 m, a target at 110 m and a limit of 1, the 10 percent are cut to 1 and the
  // factor is 1.01.
  const factor = 1 + limited(percent, DeadReckoningConfig.correct.velocitor.maxPercentChange) / 100;
  XYDataCalc.scale(pathVector, factor);
  // The travelled distances have to keep pace, since `correctVector` uses them as weights.
  FloatCalc.scale(distance, factor);
}

function correctAngle({ pathVector }: PathEntries, target: Vector2): void {
  let turn = XYCalc.headingAngle(target) - XYCalc.headingAngle(XYDataCalc.sum(pathVector));
  // Takes the shorter way round: from 10 to 350 degrees the difference is 340, which becomes -20.
  if (Math.abs(turn) > Math.PI) turn -= Math.sign(turn) * FULL_TURN;
  XYDataCalc.rotate(pathVector, limited(turn, DeadReckoningConfig.correct.angle.max));
}

/** Spreads what is still missing over the entries: by distance, else by time, else in equal parts. */
function correctVector({ pathVector, distance, time }: PathEntries, target: Vector2, startTime: number): void {
  const [x, y] = pathVector;
  const [missingX, missingY] = XYCalc.subtract(target, XYDataCalc.sum(pathVector));
  const travelled = FloatCalc.sum(distance);
  const elapsed = time[time.length - 1] - startTime;
  // Kept from before the shift, because a travelled distance can be longer than the straight line
  // of its entry. Only the change in the straight line is added to it below.
  const before = XYDataCalc.magnitude(pathVector);
  for (let i = 0; i < time.length; i++) {
    const duration = time[i] - (i > 0 ? time[i - 1] : startTime);
    // The shares sum to 1, so the path ends on the target. Distances of 30, 0 and 10 take 3/4,
    // nothing and 1/4 of the gap. Equal parts remain for entries without distance between two
    // fixes of the same time.
    const share = travelled ? distance[i] / travelled : elapsed > 0 ? duration / elapsed : 1 / time.length;
    x[i] += missingX * share;
    y[i] += missingY * share;
  }
  FloatCalc.adds(distance, FloatCalc.subtracts(XYDataCalc.magnitude(pathVector), before));
}

/** In place, from displacements to degrees. */
function toCoordinates(start: TimedPosition, path: BigXY): BigXY {
  CoordinateCalc.fromVectors(CoordinateCalc.fromDeg(start), path);
  CoordinateCalc.degs(path);
  return path;
}

export class CorrectService {
  /** Bends the path so that it meets each of the current fixes. The record's lists become those of the result. */
  static do(record: PathEntries): CorrectedDrData {
    const { positions, optimize } = CalibrationState;
    const { velocitor, angle, vector, uncorrected } = DeadReckoningConfig.correct;
    const { pathVector, time, distance, dataCount, stats } = record;
    const direct = new Float32Array(time.length);
    // Without any fix the length would be -1, which a typed array refuses.
    const cost = new Float32Array(Math.max(0, positions.length - 1));
    const uncorrectedCoordinate: BigXY[] | undefined = uncorrected.enabled ? [] : undefined;
    // Comes before the segments are cut, so the costs and the uncorrected path already include
    // this angle.
    XYDataCalc.rotate(pathVector, optimize.angle);

    let end = 0;
    for (let index = 0; index < cost.length; index++) {
      const [from, to] = [positions[index], positions[index + 1]];
      const start = end;
      // The entry that reaches the fix still belongs to this segment, because `end` moves on even
      // when the comparison fails. With entries at 10, 20 and 20 and fixes at the same times, each
      // segment gets one entry.
      while (end < time.length && time[end++] < to.time);
      const segment = DrDataProcessService.cut(record, end, start);
      const target = PositionHelpService.vector(from, to);
      // Measured before any correction, as the distance by which the path misses the next fix.
      cost[index] = XYCalc.magnitude(XYCalc.subtract(target, XYDataCalc.sum(segment.pathVector)));
      // A copy, because the conversion works in place and the corrections below still need
      // displacements.
      uncorrectedCoordinate?.push(toCoordinates(from, ArrayUtil.copyBigXY(segment.pathVector)));

      if (velocitor.enabled) correctVelocitor(segment, target);
      if (angle.enabled) correctAngle(segment, target);
      // Has to come last: the scale and the turn are limited and may leave a gap, and after
      // closing there would be nothing left for them to correct.
      if (vector.enabled) correctVector(segment, target, from.time);
      // Must be taken before the next line, which replaces the displacements with degrees.
      direct.set(XYDataCalc.magnitude(segment.pathVector), start);
      toCoordinates(from, segment.pathVector);
    }
    return {
      coordinate: pathVector,
      uncorrectedCoordinate,
      stats,
      time,
      dataCount,
      distance: { full: distance, direct },
      cost,
    };
  }
}

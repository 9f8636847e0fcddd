/*
 * Turns the run's samples into a list of magnetometer offsets over time, and looks offsets up in
 * that list. `do` cuts the run into time windows, lets `collect` append the matching part of each
 * chunk, and hands a window to `nextResult` once the chunks have passed its end. The list belongs
 * to the current result, so `findOffset` sees an offset as soon as it is pushed.
 */
import type { Vector3 } from '#common/records/geometry';
import { BasicCalc } from '../calc/basic.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import { LocalConfig } from '../config/local.config';
import { CircleFreeService } from '../fits/radial-fits';
import { ArrayUtil } from '../foundation/array.util';
import { TimeUtil } from '../foundation/time.util';
import type { TimeWindow, XY, XYZ } from '../foundation/types';
import { ProcessLocalService, type LocalChunk } from '../process/process-local.service';
import { ProcessService } from '../process/process.service';
import { evenPosition } from '../sampling/offset-lookup';
import { SampleService } from '../sampling/sample.service';
import type { LocalOffset } from './calibration-result';
import { CalibrationState } from './calibration-state';

/** The samples collected so far for one time window. */
interface LocalDataWindow {
  startTime: number;
  endTime: number;
  staticAcc: XYZ;
  local: XY;
}

function emptyWindow([startTime, endTime]: TimeWindow): LocalDataWindow {
  return { startTime, endTime, staticAcc: ArrayUtil.XYZ(0), local: ArrayUtil.XY(0) };
}

function collect(window: LocalDataWindow, { time, staticAcc, local }: LocalChunk): void {
  // Finds the first sample at or after each bound, so the end is exclusive; `time` must ascend.
  // With times 10, 20, 30 and a window from 20 to 30 the slice is 1 to 2, which holds only the
  // sample at 20.
  const [start, end] = [window.startTime, window.endTime].map((bound) => time.findLastIndex((at) => at < bound) + 1);
  window.staticAcc = XYZDataCalc.fuse(window.staticAcc, XYZDataCalc.slice(staticAcc, start, end));
  window.local = XYDataCalc.fuse(window.local, XYDataCalc.slice(local, start, end));
}

/** Follows the slow changes of the magnetometer's offset, from the circle that the headings of a while lie on. */
export class LocalService {
  private static readonly found: Vector3 = [0, 0, 0];

  /** Fills `locals` of the current result. Each chunk is read with the offsets found before it. */
  static do(): LocalOffset[] {
    const { current, startTime, endTime } = CalibrationState;
    const locals: LocalOffset[] = [];
    current.locals = locals;
    const { window, step } = LocalConfig.time;
    const windows = TimeUtil.splitWindow(startTime, endTime, window, step).map(emptyWindow);
    for (const data of ProcessService.chunks()) {
      if (data.time.length === 0) continue;
      const chunk = ProcessLocalService.do(data);
      // `filter` returns a new array, so the `shift` below does not disturb this loop.
      for (const open of windows.filter((pending) => pending.startTime <= chunk.endTime)) {
        collect(open, chunk);
        // Only the front window may close, which keeps `locals` in window order. After a `shift`
        // the next one is in front, so one chunk can close several.
        if (open !== windows[0] || open.endTime > chunk.endTime) continue;
        windows.shift();
        const local = LocalService.nextResult(open);
        if (local) locals.push(local);
      }
      if (windows.length === 0) break;
    }
    return locals;
  }

  /** Runs for every sample, so an interpolated offset comes in a buffer that the next call overwrites. */
  static findOffset(time: number): Vector3 | undefined {
    const { locals } = CalibrationState.current;
    if (!locals?.length) return undefined;
    const position = evenPosition(locals, time);
    const index = Math.floor(position);
    // A whole position needs no neighbour, which keeps `index + 1` inside the list. At 2.25
    // entries 2 and 3 are blended with the fraction 0.25, or entry 2 is taken when interpolation
    // is off.
    if (!LocalConfig.doInterpolate || index === position) return locals[Math.round(position)].offset;
    const before = locals[index].offset;
    const after = locals[index + 1].offset;
    if (!before || !after) return before ?? after;
    const { found } = LocalService;
    for (let axis = 0; axis < 3; axis++)
      found[axis] = BasicCalc.interpolate(before[axis], after[axis], position - index);
    return found;
  }

  private static nextResult({ startTime, endTime, staticAcc, local }: LocalDataWindow): LocalOffset | undefined {
    if (local[0].length < LocalConfig.minData) return undefined;
    const [alongY, alongX, radius] = CircleFreeService.do(local, 1).parameter;
    const { min, max } = LocalConfig.radiusPercent.local;
    // Written as a negation so that a radius of NaN is rejected too.
    if (!(radius >= min / 100 && radius <= max / 100)) return undefined;

    const time = TimeUtil.mid(startTime, endTime);
    const { magAngle, magRadius } = SampleService.findOffset(time, false);
    const [x, y] = XYZCalc.rotationMatrix(XYZDataCalc.average(staticAcc), SampleService.planes().pitchPlane);
    const direction = XYZCalc.add(XYZCalc.scale(x, alongX), XYZCalc.scale(y, alongY));
    // The fitted centre is relative to the horizontal part of the field. With an angle of 30
    // degrees and a radius of 50 that part is 25, so a centre at 0.1 becomes an offset of 2.5.
    return { time, offset: XYZCalc.scale(direction, Math.sin(magAngle) * magRadius) };
  }
}

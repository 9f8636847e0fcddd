import type { AttitudeWindow, OptimizeRecord } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { AttitudeConfig, type AttitudeRange } from '../config/attitude.config';
import { ArrayUtil } from '../foundation/array.util';
import { ErrorEnum } from '../foundation/enums';
import type { BigXY } from '../foundation/types';
import { OptimizeService } from '../optimize/optimize.service';
import { AttitudeCompactService } from './attitude-compact.service';
import { AttitudeParentService } from './attitude-parent.service';
import type { AxisIndex } from './attitude-records';

export interface AttitudeFit {
  attitude: AttitudeWindow;
  optimize: OptimizeRecord;
}

const startIndex = ({ step: { count } }: AttitudeRange): AxisIndex => ({
  min: { start: 0, current: count, end: 2 * count },
  max: { start: 2 * count, current: 3 * count, end: 4 * count },
});

function movedRange(range: AttitudeRange, { min, max }: AxisIndex): AttitudeRange {
  const { size, count } = range.step;
  const width = size / CalibrationState.zoom;
  return {
    ...range,
    min: range.min + width * (min.current - count),
    max: range.max + width * (max.current - 3 * count),
  };
}

/** Finds the roll and pitch within which movement has to be counted for the path to fit the fixes best. */
export class AttitudeService {
  /** The path that the optimiser fits: one vector for each segment and speed bin. */
  static compactResult: BigXY = ArrayUtil.BigXY(0);

  static get window(): AttitudeWindow {
    const { attitude } = CalibrationState.current;
    if (!attitude) throw ErrorEnum.INVALID_CALIBRATION;
    return attitude;
  }

  /** Gives the current result the configured start window. */
  static set(): void {
    AttitudeService.unset();
    const { enabled, roll, pitch, full } = AttitudeConfig;
    CalibrationState.current.attitude = {
      roll: structuredClone(enabled ? roll : full),
      pitch: structuredClone(enabled ? pitch : full),
    };
  }

  static unset(): void {
    AttitudeService.compactResult = ArrayUtil.BigXY(0);
  }

  /** One search on the load grid of the current zoom level. */
  static async do(): Promise<AttitudeFit> {
    const { roll, pitch } = AttitudeService.window;
    const index = { roll: startIndex(roll), pitch: startIndex(pitch) };
    AttitudeCompactService.do(index);
    const best = await AttitudeParentService.do({ index, optimize: OptimizeService.do() });

    AttitudeCompactService.do(best.index);
    OptimizeService.resume(best.optimize);
    const attitude = { roll: movedRange(roll, best.index.roll), pitch: movedRange(pitch, best.index.pitch) };
    return { attitude, optimize: OptimizeService.cut() };
  }
}

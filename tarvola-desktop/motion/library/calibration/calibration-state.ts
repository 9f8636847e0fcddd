import { ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { TimedPosition } from '../positions/position-help.service';
import type { CalibrationResult, OptimizeRecord } from './calibration-result';

/** The calibration that this thread is working with. One at a time. */
export class CalibrationState {
  /** The fixes of the running window; in a worker, those of the job. */
  static positions: TimedPosition[] = [];
  static result?: CalibrationResult;
  static startTime = 0;
  static endTime = 0;
  /** 1 at the first zoom level of the attitude search. */
  static zoom = 1;

  /** `result`, for code that only runs while there is one. */
  static get current(): CalibrationResult {
    if (!CalibrationState.result) throw ErrorEnum.INVALID_CALIBRATION;
    return CalibrationState.result;
  }

  /** The speed factors and the angle, for code that needs a finished calibration. */
  static get optimize(): OptimizeRecord {
    const { optimize } = CalibrationState.current;
    if (!optimize) throw ErrorEnum.INVALID_CALIBRATION;
    return optimize;
  }

  static setPositions(positions: TimedPosition[]): void {
    const { startTime, endTime } = TimeUtil.startEnd(positions.length > 0 ? positions : [0]);
    CalibrationState.positions = positions;
    CalibrationState.startTime = startTime;
    CalibrationState.endTime = endTime;
  }
}

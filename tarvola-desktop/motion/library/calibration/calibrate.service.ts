import { ErrorEnum } from '../foundation/enums';
import { TimeUtil } from '../foundation/time.util';
import type { TimedPosition } from '../positions/position-help.service';
import type { CalibrationResult } from './calibration-result';

/** The calibration that this thread is working with. */
export class CalibrateService {
  /** The fixes of the running window; in a worker, those of the job. */
  static positions: TimedPosition[] = [];
  static result?: CalibrationResult;
  static startTime = 0;
  static endTime = 0;
  /** 1 at the first zoom level of the attitude search. */
  static zoom = 1;
  /** The finished results of the run, in window order. */
  static results: CalibrationResult[] = [];

  /** `result`, for code that only runs while there is one. */
  static get current(): CalibrationResult {
    if (!CalibrateService.result) throw ErrorEnum.INVALID_CALIBRATION;
    return CalibrateService.result;
  }

  static setPositions(positions: TimedPosition[]): void {
    const { startTime, endTime } = TimeUtil.startEnd(positions.length > 0 ? positions : [0]);
    CalibrateService.positions = positions;
    CalibrateService.startTime = startTime;
    CalibrateService.endTime = endTime;
  }

  static clearState(): void {
    CalibrateService.setPositions([]);
    CalibrateService.result = undefined;
    CalibrateService.zoom = 1;
  }
}

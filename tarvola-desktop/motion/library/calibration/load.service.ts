import { AttitudeService } from '../attitude/attitude.service';
import { AttitudeConfig } from '../config/attitude.config';
import { OptimizeConfig } from '../config/optimize.config';
import { ProcessConfig } from '../config/process.config';
import { ArrayUtil } from '../foundation/array.util';
import { ErrorEnum } from '../foundation/enums';
import type { BigXY } from '../foundation/types';
import { attitudeBinCount } from '../process/bins';
import { ProcessLoadService, type LoadChunk } from '../process/process-load.service';
import { ProcessService } from '../process/process.service';
import { CalibrationState } from './calibration-state';

/** The numbers of segments, speed bins, roll bins and pitch bins: the grid's axes from the outermost inwards. */
interface LoadBounds {
  I: number;
  J: number;
  K: number;
  L: number;
}

/** Sums all steps by segment, speed and attitude, so that the searches never have to touch a sample. */
export class LoadService {
  /** The load grid, in shared memory. */
  static result: BigXY = ArrayUtil.BigXY(0);
  static bounds: LoadBounds = { I: 0, J: 0, K: 0, L: 0 };
  /** Where the cells of this thread's fixes begin. */
  static offset = 0;

  /** A new grid of zeros for the current fixes. */
  static set(): void {
    LoadService.setBound();
    const { I, J, K, L } = LoadService.bounds;
    LoadService.result = ArrayUtil.sharedBigXY(I * J * K * L);
  }

  static unset(): void {
    LoadService.result = ArrayUtil.BigXY(0);
  }

  static setBound(positionIndex = 0): void {
    const { roll, pitch } = AttitudeService.window;
    const { step, maxSteps } = OptimizeConfig.velocitor;
    const I = CalibrationState.positions.length - 1;
    const [J, K, L] = [step.count + 1, attitudeBinCount(roll), attitudeBinCount(pitch)];
    if (I > ProcessConfig.maxPosition) throw ErrorEnum.TOO_MANY_POSITIONS;
    if (J > maxSteps || Math.max(K, L) > AttitudeConfig.maxCount)
      throw `${ErrorEnum.INVALID_CALIBRATION}: too many steps`;
    LoadService.bounds = { I, J, K, L };
    LoadService.offset = positionIndex * J * K * L;
  }

  static do(): void {
    if (ProcessLoadService.runFromCache(LoadService.accumulate)) return;
    ProcessLoadService.startCache();
    for (const chunk of ProcessService.chunks()) LoadService.accumulate(ProcessLoadService.do(chunk));
    ProcessLoadService.endCache();
  }

  private static accumulate({ distanceVector: [x, y], index: { position, velocitor, roll, pitch } }: LoadChunk): void {
    const { result, bounds, offset } = LoadService;
    const [sumX, sumY] = result;
    const { I, J, K, L } = bounds;
    for (let i = 0; i < x.length; i++) {
      if (position[i] >= I || velocitor[i] >= J || roll[i] >= K || pitch[i] >= L) continue;
      const cell = offset + ((position[i] * J + velocitor[i]) * K + roll[i]) * L + pitch[i];
      sumX[cell] += x[i];
      sumY[cell] += y[i];
    }
  }
}

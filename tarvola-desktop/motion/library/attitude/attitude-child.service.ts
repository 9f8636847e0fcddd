import { ArrayUtil } from '../foundation/array.util';
import type { BigXY } from '../foundation/types';
import { OptimizeService } from '../optimize/optimize.service';
import { AttitudeCompactService } from './attitude-compact.service';
import { stepOffsets, type AttitudeStepMessage } from './attitude-records';
import { AttitudeService } from './attitude.service';

/** An attitude worker's part of the search. Each fit starts where the worker's last one ended. */
export class AttitudeChildService {
  /** The search's grid of the current window, which is only read here. */
  static sharedCompact: BigXY = ArrayUtil.BigXY(0);

  static do({ index, next, step }: AttitudeStepMessage): AttitudeStepMessage {
    const compact = ArrayUtil.copyBigXY(AttitudeChildService.sharedCompact);
    if (step) {
      const widens = (step.border === 'max') === stepOffsets[step.stepType] > 0;
      AttitudeCompactService[widens ? 'add' : 'subtract'](compact, AttitudeCompactService.stepPattern(index, step));
    }
    AttitudeService.compactResult = compact;
    return { index, next, step, optimize: OptimizeService.fast() };
  }
}

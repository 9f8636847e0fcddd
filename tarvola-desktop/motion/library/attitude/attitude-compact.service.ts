import { LoadService } from '../calibration/load.service';
import { ArrayUtil } from '../foundation/array.util';
import type { AttitudeTypeEnum } from '../foundation/enums';
import type { BigXY } from '../foundation/types';
import { stepOffsets, type AttitudeIndex, type AxisIndex, type BorderStep } from './attitude-records';
import { AttitudeService } from './attitude.service';

/** Which bins of each attitude axis to sum. */
type ReadPattern = Record<AttitudeTypeEnum, { start: number; read: number }>;

const included = ({ min, max }: AxisIndex) => ({ start: min.current, read: max.current - min.current + 1 });

function apply(compact: BigXY, { roll, pitch }: ReadPattern, sign: number): void {
  const { K, L } = LoadService.bounds;
  compact.forEach((sums, axis) => {
    const cells = LoadService.result[axis];
    for (let entry = 0; entry < sums.length; entry++) {
      let sum = 0;
      for (let row = roll.start; row < roll.start + roll.read; row++) {
        const first = (entry * K + row) * L + pitch.start;
        for (let cell = first; cell < first + pitch.read; cell++) sum += cells[cell];
      }
      sums[entry] += sign * sum;
    }
  });
}

/** Sums the load grid over an attitude window, which leaves one vector for each segment and speed bin. */
export class AttitudeCompactService {
  /** Recomputes the search's grid in the shared memory that the attitude workers read. */
  static do(index: AttitudeIndex): void {
    const { I, J } = LoadService.bounds;
    if (AttitudeService.compactResult[0].length !== I * J) AttitudeService.compactResult = ArrayUtil.sharedBigXY(I * J);
    for (const sums of AttitudeService.compactResult) sums.fill(0);
    AttitudeCompactService.add(AttitudeService.compactResult, AttitudeCompactService.readPattern(index));
  }

  static add(compact: BigXY, pattern: ReadPattern): void {
    apply(compact, pattern, 1);
  }

  static subtract(compact: BigXY, pattern: ReadPattern): void {
    apply(compact, pattern, -1);
  }

  static readPattern({ roll, pitch }: AttitudeIndex): ReadPattern {
    return { roll: included(roll), pitch: included(pitch) };
  }

  /** The slab that a step adds to the window or takes from it. */
  static stepPattern(index: AttitudeIndex, { attitude, border, stepType }: BorderStep): ReadPattern {
    const offset = stepOffsets[stepType];
    const start = index[attitude][border].current + Math.min(0, offset) + (border === 'max' ? 1 : 0);
    return { ...AttitudeCompactService.readPattern(index), [attitude]: { start, read: Math.abs(offset) } };
  }
}

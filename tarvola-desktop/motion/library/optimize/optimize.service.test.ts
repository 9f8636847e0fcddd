/*
 * Builds a path from known speed factors and a known angle, and checks that the optimisation
 * recovers them from the fixes alone. The unscaled steps take the place of the attitude result,
 * while the fixes come from the same steps scaled and turned.
 */
import { expect, test } from 'vitest';
import { AttitudeService } from '../attitude/attitude.service';
import { XYCalc } from '../calc/xy.calc';
import { withCalibration } from '../calibration/with-calibration';
import { ArrayUtil } from '../foundation/array.util';
import type { Vector2 } from '../foundation/types';
import { PositionHelpService } from '../positions/position-help.service';
import { fixAt, turningBy } from '../testing/straight-path';
import { expectClose } from '../testing/use-motion-files';
import { OptimizeService } from './optimize.service';

const SEGMENTS = 40;
const factors = [0.05, 2.5, 6];

test.each([0.4, 3.1, 6.1])('an angle of %d and the speed factors come back, and a cut drops the tiny one', (angle) => {
  // Steps are interleaved by bin: step 7 belongs to segment 2, bin 1.
  const steps = ArrayUtil.index(SEGMENTS * factors.length).map((i) =>
    XYCalc.fromDistanceAndHeading(5 + (i % 7), i * i),
  );
  const reached: Vector2 = [0, 0];
  const fixes = [fixAt(0, reached)];
  // A fix follows each third step, so 120 steps give 40 segments between 41 fixes.
  steps.forEach((step, i) => {
    const moved = XYCalc.scale(step, factors[i % factors.length]);
    XYCalc.rotate(moved, angle);
    reached[0] += moved[0];
    reached[1] += moved[1];
    if (i % factors.length === factors.length - 1) fixes.push(fixAt(i, reached));
  });

  // The service makes one factor more than the step count, so a count of 2 yields the three bins.
  const calibration = { ...turningBy(0), config: { optimize: { velocitor: { step: { count: factors.length - 1 } } } } };
  withCalibration(calibration, PositionHelpService.to_(fixes), undefined, () => {
    AttitudeService.compactResult = ArrayUtil.copyBigXY(XYCalc.toData(steps));
    OptimizeService.set();
    const fit = OptimizeService.do();
    expectClose([fit.angle, ...fit.velocitors], [angle, ...factors], 1);
    expect(fit.cost).toBeLessThan(0.1);
    expect(OptimizeService.cut().velocitors[0]).toBe(0);
  });
});

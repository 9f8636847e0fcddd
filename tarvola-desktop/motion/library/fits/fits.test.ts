/*
 * Checks the fits on synthetic points whose true parameters are known, then the solver's step
 * rules on a hand-made state, and last the offset fit through the endpoint. The radial models
 * answer the offset to add, so the expected values are the centre with its signs reversed.
 */
import { expect, test } from 'vitest';
import { XYCalc } from '../calc/xy.calc';
import { ArrayUtil } from '../foundation/array.util';
import { MotionEndpoint } from '../motion.endpoint';
import { expectClose, spherePoints } from '../testing/use-motion-files';
import { LevenbergMarquardtService } from './levenberg-marquardt.service';
import { PlaneService } from './plane.service';
import { CircleFixService, CircleFreeService, SphereFixService, SphereFreeService } from './radial-fits';
import { ReactionWheelService, ReactionWheelXService } from './reaction-wheel-fits';

const sphere = (radius: number) => ArrayUtil.fromXYZ(spherePoints([0.2, -0.1, 0.05], radius));
const circle = (x: number, radius: number) =>
  XYCalc.toData(ArrayUtil.index(60).map((i) => [x + radius * Math.cos(i), radius * Math.sin(i)]));
/**
 * The points obey z = 0.5x, so -0.5·x + 0·y + z = 0 and the expected slopes are (-0.5, 0).
 */
const slope = ArrayUtil.fromXYZ(spherePoints([0, 0, 0], 1).map(([x, y]) => [x, y, 0.5 * x]));

/** On exact points a rooted fit of fixed radius swings from side to side of its answer; sensor noise damps that. */
function noisy<Points extends Float32Array[]>(points: Points): Points {
  // The noise is a fixed function of index and axis, so each run sees the same values. It is
  // written into the given arrays.
  points.forEach((values, axis) => values.forEach((_, i) => (values[i] += 0.01 * Math.sin(i * i + axis))));
  return points;
}

// Each `fit` is a function, so that it runs inside its own test and not while the table is built.
test.each([
  { name: 'free sphere', fit: () => SphereFreeService.do(sphere(0.9), 1), parameter: [-0.2, 0.1, -0.05, 0.9] },
  { name: 'fixed sphere', fit: () => SphereFixService.do(noisy(sphere(1)), 1), parameter: [-0.2, 0.1, -0.05] },
  { name: 'free circle', fit: () => CircleFreeService.do(circle(0.2, 1.1), 1), parameter: [-0.2, 0, 1.1] },
  { name: 'fixed circle', fit: () => CircleFixService.do(noisy(circle(0.2, 1)), 1), parameter: [-0.2, 0] },
  { name: 'plane', fit: () => PlaneService.do(slope), parameter: [-0.5, 0] },
])('the $name is found', ({ fit, parameter }) => expectClose(fit().parameter, parameter, 1.7));

test('radii stay within their bounds', () => {
  // An exact match is possible because the limit puts the bound itself into the parameters.
  expect(SphereFreeService.do(sphere(1.3), 1, 0.85, 1.1).parameter[3]).toBe(1.1);
  // All residuals start at 19, and the first step carries the radius past 10, where the circle fit
  // gives up.
  expect(CircleFreeService.do(circle(0, 20), 1).step.count).toBe(1);
});

test('the rotation models recover their parameters', () => {
  const times = ArrayUtil.index(200).map((i) => i / 20);
  const fx = times.map((t) => 2 * Math.cos(t + 0.3) + 0.5 * Math.cos(0.4) * Math.cos(3 * t + 0.2));
  const fy = times.map((t) => 2 * Math.sin(t + 0.3) + 0.5 * Math.sin(0.4) * Math.cos(3 * t + 0.2));
  const start = [1.8, 0.2, 0.6, 0.3, 3.05, 0];
  expectClose(ReactionWheelService.do(times, fx, fy, 1, start).parameter, [2, 0.3, 0.5, 0.4, 3, 0.2], 3);
  // Along x alone, the oscillation's amplitude and direction enter only as B·cos(alpha), so many
  // pairs fit equally well. Hence the cost is checked and not the parameters.
  expect(ReactionWheelXService.do(times, fx, 1, start).cost).toBeLessThan(1e-6);
  // A signal of zeros gets the fallback amplitudes 1 and 0.5.
  expect(ReactionWheelXService.estimateInitial([0, 1], [0, 0], 2)).toEqual([1, 0, 0.5, 0, 2, 0]);
});

test('rejected steps raise the damping and shorten the step; a fit takes at least six', () => {
  const state = LevenbergMarquardtService.initResult(Float32Array.of(1), [Float32Array.of(1)], [0]);
  // The cost of 4 exceeds the state's 1, so each of the three candidates is rejected: damping
  // 0.01·2³ = 0.08, length 0.9³ = 0.729, parameter unchanged.
  for (let i = 0; i < 3; i++) LevenbergMarquardtService.nextResult(state, [5], Float32Array.of(2));
  expectClose([state.lambda, state.step.length, ...state.parameter], [0.08, 0.729, 0]);
  // Without points the cost stays 0 and nothing moves, so only the minimum step count delays the
  // end.
  expect(SphereFixService.do(ArrayUtil.XYZ(0), 1).step.count).toBe(6);
});

test.each([undefined, 0])('the offset of a shifted sphere is the opposite shift (start %s)', (start) => {
  const data = spherePoints([0.1, -0.2, 0.05], 1.05).slice(0, 220);
  const { offset, radius } = MotionEndpoint.offset({ data, initialOffset: start === 0 ? [0, 0, 0] : undefined });
  expectClose([...offset, radius], [-0.1, 0.2, -0.05, 1.05], 2);
});

/*
 * Checks `applySpeedFactors`, which compares directions without an arctangent, against the real
 * angles that `XYZDataCalc.attitude` gives for the same 2000 attitudes. Both ways have to keep the
 * same samples.
 */
import { expect, test } from 'vitest';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import type { Planes } from '../calibration/calibration-result';
import { ArrayUtil } from '../foundation/array.util';
import { applySpeedFactors } from './speed-factors';

const COUNT = 2000;
/**
 * Three unit vectors at right angles to one another.
 */
const planes: Planes = { downVector: [0, -0.6, 0.8], rollPlane: [1, 0, 0], pitchPlane: [0, 0.8, 0.6] };
/** Attitudes all over the sphere. */
const staticAcc = ArrayUtil.fromXYZ(
  ArrayUtil.index(COUNT).map((i) => XYZCalc.scale([Math.sin(i), Math.sin(2.3 * i + 1), Math.cos(5.7 * i)], 0.7)),
);
const step = { size: 1, count: 1 };

// Limits beyond ±π are open: in the last case a roll may go up to 4, so only its lower limit 0
// drops samples.
test.each([
  { roll: [-0.5, 0.7], pitch: [-1, 0.3] },
  { roll: [-3, 2], pitch: [1.7, 3.1] },
  { roll: [-4, -2], pitch: [-Math.PI, Math.PI] },
  { roll: [0, 4], pitch: [-7, 7] },
])('roll within $roll and pitch within $pitch keep the steps that the angles themselves would', ({ roll, pitch }) => {
  // With lengths of 1, each result is the factor itself: 0, 2 or 3.
  const lengths = new Float32Array(COUNT).fill(1);
  const avVedba = lengths.map((_, i) => [0.01, 0.05, 0.15][i % 3]);
  const time = new Float64Array(COUNT);
  const chunk = { time, vedba: avVedba, avVedba, staticAcc, level: staticAcc, mag: staticAcc, planes };
  const window = { roll: { min: roll[0], max: roll[1], step }, pitch: { min: pitch[0], max: pitch[1], step } };
  applySpeedFactors(lengths, chunk, window, Float64Array.of(2, 3));

  const rolls = XYZDataCalc.attitude(staticAcc, planes.downVector, planes.rollPlane);
  const pitches = XYZDataCalc.attitude(staticAcc, planes.downVector, planes.pitchPlane);
  const isWithin = (angle: number, [min, max]: number[]) => angle >= min && angle <= max;
  const expected = rolls.map((angle, i) =>
    isWithin(angle, roll) && isWithin(pitches[i], pitch) ? [0, 2, 3][i % 3] : 0,
  );
  // Without this, a window that drops everything would pass with nothing but zeros.
  expect(new Set(expected)).toEqual(new Set([0, 2, 3]));
  expect(lengths).toEqual(expected);
});

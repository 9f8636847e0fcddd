/*
 * Checks dead reckoning against a walk whose sensor offsets and true path are known. Positions and
 * the recording go through calibration, raw reckoning and correction in turn, and the resulting
 * paths are judged by their mean distance from the walk. Both tests use the same recording, once
 * with exact fixes and once with noisy ones.
 */
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { expect, test } from 'vitest';
import { BasicCalc } from './calc/basic.calc';
import { CoordinateCalc } from './calc/coordinate.calc';
import { XYZCalc } from './calc/xyz.calc';
import { DeadReckoningEndpoint } from './dead-reckoning.endpoint';
import { meanMiss, pointsOf, useWalk } from './testing/use-walk';

const { walk, record, fixes } = await useWalk();

async function reckon(positions: DrPositionDto[]) {
  const [calibration] = await DeadReckoningEndpoint.calibrate(positions, record);
  const raw = await DeadReckoningEndpoint.deadReckoningData(positions, positions, calibration);
  const { bin = [] } = await DeadReckoningEndpoint.correct(positions, raw, calibration);
  return { calibration, raw, paths: bin };
}

test('a day with exact fixes gives back the planted offsets and the true path', async () => {
  const { calibration, raw, paths } = await reckon(fixes);

  const [{ accOffset, magOffset, magRadius, magAngle }] = calibration.sample.offsets;
  // The calibration finds what must be added to cancel a planted offset: 0.03 on an axis should
  // come back as about -0.03, so the sum is near zero.
  expect(XYZCalc.magnitude(XYZCalc.add(accOffset, walk.accOffset))).toBeLessThan(0.01);
  expect(XYZCalc.magnitude(XYZCalc.add(magOffset, walk.magOffset))).toBeLessThan(0.005);
  expect(magRadius).toBeCloseTo(0.47, 2);
  expect(magAngle).toBeCloseTo((25 * Math.PI) / 180, 1);
  expect(calibration.cost).toBeLessThan(0.03 * calibration.optimize.pathDistance);
  // The grid of the search and the steps of the paths are two routes to the same sums.
  raw.forEach(({ cost }, i) => expect(cost).toBeCloseTo(calibration.optimize.costs[i], 0));

  const straight = paths.flatMap((path) => {
    const { startPosition: from, endPosition: to } = path;
    const points = pointsOf(path);
    expect(CoordinateCalc.degDistance(points[points.length - 1], to)).toBeLessThan(0.1);
    return points.map(({ time }) => {
      const fraction = BasicCalc.fraction(Date.parse(from.acquisitionTime), Date.parse(to.acquisitionTime), time);
      const between = (key: 'latitude' | 'longitude') => BasicCalc.interpolate(from[key], to[key], fraction);
      return { latitude: between('latitude'), longitude: between('longitude'), time };
    });
  });
  expect(paths).toHaveLength(fixes.length - 1);
  // Straight lines between the fixes miss the walk by more than 40, so merely joining the fixes
  // could not pass the limit of 3 below.
  expect(meanMiss(walk, straight)).toBeGreaterThan(40);
  expect(
    meanMiss(
      walk,
      paths.flatMap((path) => pointsOf(path)),
    ),
  ).toBeLessThan(3);

  // Emptied so that the second run cannot be answered from results kept by the first.
  DeadReckoningEndpoint.clearCache();
  expect(await DeadReckoningEndpoint.deadReckoningData(fixes, fixes, calibration, { threads: 0 })).toEqual(raw);
});

test('with 5 m of noise on the fixes the path stays within 8 m', async () => {
  const { paths } = await reckon(walk.fixes(5));
  expect(
    meanMiss(
      walk,
      paths.flatMap((path) => pointsOf(path)),
    ),
  ).toBeLessThan(8);
});

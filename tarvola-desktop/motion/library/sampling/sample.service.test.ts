/*
 * Checks the lookup of offsets, the manual corrections and the fits against answers known
 * beforehand. The lookup and plane tests read one small sample record through a temporary
 * calibration; the others hand generated sphere points straight to the fits.
 */
import { expect, test } from 'vitest';
import type { Vector3 } from '#common/records/geometry';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import type { SampleRecord } from '../calibration/calibration-result';
import { withCalibration } from '../calibration/with-calibration';
import type { CalibrateSettings } from '../config/calibrate.config';
import { ArrayUtil } from '../foundation/array.util';
import { turningBy } from '../testing/straight-path';
import { expectClose, spherePoints } from '../testing/use-motion-files';
import { magScale } from './mag-scale';
import { offsetRecord } from './offset-record';
import { SampleService } from './sample.service';
import { fitAcc } from './sensor-fits';

/**
 * The x offset of each record equals its index, so an expected value reads as a position in the
 * list. The spans -4 to 4, 6 to 14 and 26 to 34 leave gaps between them.
 */
const offsets = [0, 10, 30].map((time, i) =>
  offsetRecord({ accOffset: [i, 0, 0], accRadius: 1 }, { magOffset: [0, 0, 0], magRadius: 1, magScale: 0 }, 1, [
    time - 4,
    time + 4,
  ]),
);
const sample: SampleRecord = {
  rollPlane: [1, 0, 0],
  pitchPlane: [0, 0, 1],
  downVector: [0, 1, 0],
  planeToDownAngle: 0,
  offsets,
};

function withSettings<T>(settings: CalibrateSettings['sample'], work: () => T): T {
  return withCalibration({ ...turningBy(0), sample, config: { sample: settings } }, [], undefined, work);
}

// At 22.5 the position is 22.5 / 30 * 2 = 1.5, which rounds to 2 without blending. With power
// cycles, 27 lies inside the last span, while 20 lies in a gap, equally far from 10 and 30.
test.each<[CalibrateSettings['sample'], number, number]>([
  [{}, -5, 0],
  [{}, 99, 2],
  [{}, 15, 1],
  [{}, 22.5, 1.5],
  [{ doInterpolate: false }, 22.5, 2],
  [{ powerCycle: { enable: true } }, 27, 2],
  [{ powerCycle: { enable: true } }, 20, 1],
  [{ manual: { addAcc: { offset: [0.25, 0, 0] } } }, 0, 0.25],
])('with %j the offset at %d is %d', (settings, time, expected) => {
  expect(withSettings(settings, () => SampleService.findOffset(time)).accOffset[0]).toBe(expected);
});

test('each manual angle turns the planes that the one before has left', () => {
  // The pitch takes the down vector from y to z and the pitch plane from z to -y. The yaw then
  // turns about z, taking the roll plane from x to y and the pitch plane from -y to x.
  const planes = withSettings({ manual: { addPlaneAngle: { pitch: 90, yaw: 90 } } }, SampleService.planes);
  expectClose([planes.rollPlane, planes.pitchPlane, planes.downVector].flat(), [0, 1, 0, 1, 0, 0, 0, 0, 1]);
});

test('an animal that moves its head a good deal, but rests with it level, does not turn the sphere inside out', () => {
  // Half of the readings form a small cap around y and the other half repeat its middle.
  const nods = spherePoints([0, 0, 0], 1, 4000).filter(([x, y, z]) => y > 0 && Math.abs(x) < 0.4 && Math.abs(z) < 0.2);
  const readings = XYZDataCalc.toAdd(
    ArrayUtil.fromXYZ([...nods, ...nods.map((): Vector3 => [0, 1, 0])]),
    [0.1, 0, 0.08],
  );
  const vedba = Float32Array.from(readings[0], (_, i) => (i < nods.length ? 0.1 : 0.01));
  expectClose(fitAcc(readings, vedba, true).accOffset, [-0.1, 0, -0.08], 2);
});

test.each([
  { stretch: 0.04, scale: 0.04 },
  { stretch: -0.2, scale: -0.08 },
])('a field that is stretched by $stretch along x gets the scale $scale', ({ stretch, scale }) => {
  // For a stretch of 0.04, x is divided by 0.96 and y by 1.04; the shift of 0.1 is undone by the
  // offset passed below.
  const points = ArrayUtil.fromXYZ(
    spherePoints([0, 0, 0], 0.5).map(([x, y, z]) => [x / (1 - stretch) + 0.1, y / (1 + stretch), z]),
  );
  expect(magScale(points, [-0.1, 0, 0], 0.5)).toBeCloseTo(scale, 2);
});

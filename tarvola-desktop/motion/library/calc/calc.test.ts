import type { Vector3 } from '#common/records/geometry';
import { expect, test } from 'vitest';
import { ArrayUtil } from '../foundation/array.util';
import { expectClose } from '../testing/use-motion-files';
import { CoordinateCalc } from './coordinate.calc';
import { FloatCalc } from './float.calc';
import { VectorCalc } from './vector.calc';
import { XYDataCalc } from './xy-data.calc';
import { XYCalc } from './xy.calc';
import { XYZDataCalc } from './xyz-data.calc';
import { XYZCalc } from './xyz.calc';

const { PI } = Math;
const alongX = (...values: number[]) => ArrayUtil.fromXYZ(values.map((x) => [x, 0, 0]));

test('bearings run clockwise from north, and a rotation adds to them', () => {
  const vectors = XYCalc.toData([
    [0, 1],
    [1, 0],
    [0, -1],
    [-1, 0],
    [-1, -1],
    [0, 0],
  ]);
  expectClose(XYDataCalc.headingAngle(vectors), [0, PI / 2, PI, 1.5 * PI, 1.25 * PI, 0]);
  expectClose(XYDataCalc.headingAngle(XYDataCalc.toRotate(vectors, 0.1)).slice(0, 2), [0.1, PI / 2 + 0.1]);
});

test('the moving average is centred, and reaches into the neighbouring blocks', () => {
  expectClose(FloatCalc.movingAverage(Float32Array.from(ArrayUtil.index(10)), 3.4), [1, 1, 2, 3, 4, 5, 6, 7, 8, 8]);
  expectClose(FloatCalc.movingAverage(Float32Array.of(1, 3), 9), [2, 2]);
  expectClose(XYZDataCalc.movingAverage(alongX(3, 4, 5, 6, 7), 5, alongX(0, 1, 2), alongX(8, 9))[0], [3, 4, 5, 6, 7]);
});

test('a mean interval that is slightly off does not change how many samples a window takes', () => {
  expect([11.95, 12, 12.05, 18.5, 1.9, 0].map(FloatCalc.halfWindow)).toEqual([6, 6, 6, 9, 0, 0]);
});

test('the linear solver solves, and survives a zero pivot', () => {
  expectClose(
    VectorCalc.luSolve(
      [
        [4, 1, 2],
        [1, 5, 1],
        [2, 1, 6],
      ],
      [12, 14, 22],
    ),
    [1, 2, 3],
  );
  expect(
    VectorCalc.luSolve(
      [
        [0, 1],
        [1, 1],
      ],
      [1, 2],
    ).every(Number.isFinite),
  ).toBe(true);
});

test('walking the displacements between coordinates arrives at them, across the antimeridian too', () => {
  const points = CoordinateCalc.fromPositions([
    { latitude: 0, longitude: 178.5 },
    { latitude: 0, longitude: 179.5 },
    { latitude: 1, longitude: -179.5 },
  ]);
  const path = CoordinateCalc.toVector(points);
  expectClose([path[0][0], path[1][0]], [111_195, 0], 0);
  CoordinateCalc.fromVectors(points[0], path);
  CoordinateCalc.degs(path);
  expectClose([...path[0], ...path[1]], [0, 1, 179.5, -179.5]);
});

test('the array forms agree with the single-vector forms', () => {
  const acc: Vector3 = [0.2, -0.3, 0.9];
  const mag: Vector3 = [0.1, 0.25, -0.4];
  const plane = XYZCalc.norm([1, 0.2, 0.1]);
  const one = (vector: Vector3) => ArrayUtil.fromXYZ([vector]);
  expectClose(
    XYZDataCalc.headings(one(acc), one(mag), plane).map(([value]) => value),
    XYZCalc.heading(acc, mag, plane),
  );
  expectClose(XYZDataCalc.at(XYZDataCalc.cross(one(acc), mag), 0), XYZCalc.cross(acc, mag));
  expectClose(XYZDataCalc.magAngle(one(acc), one(mag), [0.5]), [XYZCalc.magAngle(acc, mag, 0.5)]);

  const down = XYZCalc.closestPointOnPlane(acc, plane);
  const turned = [0.2, -2.5].map((angle) => XYZCalc.add(XYZCalc.rotateVector(down, plane, angle), plane));
  expectClose(XYZDataCalc.attitude(ArrayUtil.fromXYZ(turned), down, plane), [0.2, -2.5]);
});

test('samples are sorted, trimmed and merged before a fit', () => {
  expectClose(XYZDataCalc.sort(alongX(3, 1, 2, -1))[0], [1, -1, 2, 3]);
  expect(XYZDataCalc.cutPercent(alongX(...ArrayUtil.index(100)), 1, 2)[0]).toHaveLength(97);
  expectClose(XYZDataCalc.reduceDuplicates(alongX(0.0004, 1, -0.0001), 0.001)[0], [0.00015, 1], 6);
});

/*
 * Fits circles and spheres by comparing each shifted point's distance from the origin with a
 * radius. One problem serves both shapes and both radius modes, and the number of axes decides
 * which. The exported classes add only what differs: bounds for the free sphere, early stopping
 * for the free circle.
 */
import { FloatCalc } from '../calc/float.calc';
import { XYDataCalc } from '../calc/xy-data.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import type { XY, XYZ } from '../foundation/types';
import { fitService, withRootMode, type FitProblem } from './fit-service';

/** Headings lie near the unit circle; a fit that grows beyond this has found a straight line. */
const MAX_CIRCLE_RADIUS = 10;

/** A circle or a sphere. The parameters are the offset to add to the points and, when it is free, the radius. */
function radial(points: XY | XYZ, radius: number, isRadiusFree: boolean): FitProblem {
  const origin = points.map(() => 0);
  // The offset is a total, applied to the points as given and not to an earlier shift.
  const shift = (offset: number[]) => {
    const shifted = points.map((values, axis) => FloatCalc.toAdd(values, offset[axis]));
    const [x, y, z] = shifted;
    return { shifted, lengths: z ? XYZDataCalc.magnitude([x, y, z]) : XYDataCalc.magnitude([x, y]) };
  };
  return withRootMode(points.length === 3 ? 'sphere' : 'circle', {
    start: isRadiusFree ? [...origin, radius] : origin,
    residuals: (parameter) =>
      FloatCalc.subtract(shift(parameter).lengths, isRadiusFree ? parameter[points.length] : radius),
    jacobian(parameter) {
      const { shifted, lengths } = shift(parameter);
      // Minus the derivative of length - radius. For a shifted point (3, 4) the length is 5, so
      // the offset columns hold -0.6 and -0.8, and a free radius adds 1.
      const columns = shifted.map((values) => FloatCalc.scale(FloatCalc.divides(values, lengths), -1));
      return isRadiusFree ? [...columns, new Float32Array(lengths.length).fill(1)] : columns;
    },
  });
}

export class SphereFreeService extends fitService((points: XYZ, radius: number, min?: number, max?: number) => ({
  ...radial(points, radius, true),
  limit(candidate) {
    // Index 3 is the radius, after three offsets. A bound left out becomes infinite and has no
    // effect.
    candidate[3] = Math.min(Math.max(candidate[3], min ?? -Infinity), max ?? Infinity);
  },
})) {}

export class SphereFixService extends fitService((points: XYZ, radius: number) => radial(points, radius, false)) {}

export class CircleFreeService extends fitService((points: XY, radius: number) => ({
  ...radial(points, radius, true),
  fast: true,
  // Index 2 is the radius, after two offsets.
  isHopeless: (parameter) => parameter[2] > MAX_CIRCLE_RADIUS,
})) {}

export class CircleFixService extends fitService((points: XY, radius: number) => radial(points, radius, false)) {}

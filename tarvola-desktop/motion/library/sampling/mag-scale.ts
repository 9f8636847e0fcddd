/*
 * Estimates the scale that brings centred magnetic points closest to a sphere when x is multiplied
 * by 1 - scale and y by 1 + scale. `magScale` alternates between trimming the points under the
 * current scale and refining scale and radius together on those kept.
 */
import type { Vector3 } from '#common/records/geometry';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { SampleConfig } from '../config/sample.config';
import type { XYZ } from '../foundation/types';

const PASSES = 3;
const ITERATIONS = 10;
const MAX_SCALE = 0.08;
/** Holds the scale near 0 where the points say little about it. */
const RIDGE = 0.002;

interface Fit {
  scale: number;
  radius: number;
}

/** Drops the points nearest to the centre and farthest from it. */
export function cutMagPoints(centred: XYZ, scale = 0): XYZ {
  const { bottom, top } = SampleConfig.mag.cutPercent;
  return XYZDataCalc.cutPercent(XYZDataCalc.sort(centred, scale), bottom, top);
}

function newtonStep([x, y, z]: XYZ, { scale, radius }: Fit): Fit {
  const isRooted = SampleConfig.levenbergMarquardt.doRoot.sphere;
  const gradient = { scale: 0, radius: 0 };
  const hessian = { scale: 0, mixed: 0, radius: 0 };
  for (let i = 0; i < x.length; i++) {
    const scaledX = x[i] * (1 - scale);
    const scaledY = y[i] * (1 + scale);
    const length = Math.sqrt(scaledX ** 2 + scaledY ** 2 + z[i] ** 2) || 1e-6;
    const residual = length - radius;
    // Dividing by the residual makes the squared error act like an absolute one, so outliers pull
    // less; the floor limits a weight to 1000.
    const weight = isRooted ? 1 / Math.max(0.001, Math.abs(residual)) : 1;
    // The derivative of `length` with respect to the scale.
    const slope = (scaledY * y[i] - scaledX * x[i]) / length;
    gradient.scale += weight * slope * residual;
    gradient.radius -= weight * residual;
    hessian.scale += weight * slope ** 2;
    hessian.mixed -= weight * slope;
    hessian.radius += weight;
  }
  // Grows with total weight and squared radius, so its pull does not depend on the number of
  // points or the field's unit.
  const ridge = RIDGE * hessian.radius * radius ** 2;
  gradient.scale += ridge * scale;
  hessian.scale += ridge;

  // Replaces an exact 0, which would make the steps infinite or NaN.
  const determinant = hessian.scale * hessian.radius - hessian.mixed ** 2 || 1e-12;
  const scaleStep = (hessian.mixed * gradient.radius - hessian.radius * gradient.scale) / determinant;
  const radiusStep = (hessian.mixed * gradient.scale - hessian.scale * gradient.radius) / determinant;
  return { scale: Math.min(MAX_SCALE, Math.max(-MAX_SCALE, scale + scaleStep)), radius: radius + radiusStep };
}

/** How much more sensitive the magnetometer is along x than along y. */
export function magScale(points: XYZ, offset: Vector3, radius: number): number {
  const centred = XYZDataCalc.toAdd(points, offset);
  let fit = { scale: 0, radius };
  for (let pass = 0; pass < PASSES; pass++) {
    const kept = cutMagPoints(centred, fit.scale);
    if (kept[0].length === 0) return 0;
    for (let iteration = 0; iteration < ITERATIONS; iteration++) fit = newtonStep(kept, fit);
  }
  return fit.scale;
}

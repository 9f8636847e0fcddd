/*
 * Does arithmetic on single two-element vectors, with angles in radians. Lengths, unit vectors and
 * angles all build on the dot product. The two methods that return nothing overwrite their
 * argument; the others leave theirs unchanged.
 */
import type { Vector2, XY } from '../foundation/types';

export const FULL_TURN = 2 * Math.PI;

/** Single vectors of the map plane: x points east, y north, and bearings run clockwise from north. */
export class XYCalc {
  static subtract(a: Vector2, b: Vector2): Vector2 {
    return [a[0] - b[0], a[1] - b[1]];
  }

  static scale([x, y]: Vector2, factor: number): Vector2 {
    return [x * factor, y * factor];
  }

  static divide([x, y]: Vector2, divisor: number): Vector2 {
    return [x / divisor, y / divisor];
  }

  /** In place. */
  static scaleTo(vector: Vector2, factor: number): void {
    vector[0] *= factor;
    vector[1] *= factor;
  }

  static dot(a: Vector2, b: Vector2): number {
    return a[0] * b[0] + a[1] * b[1];
  }

  static magnitude(vector: Vector2): number {
    return Math.sqrt(XYCalc.dot(vector, vector));
  }

  static norm(vector: Vector2): Vector2 {
    return XYCalc.divide(vector, XYCalc.magnitude(vector));
  }

  static distanceToCircle(vector: Vector2, radius: number): number {
    return XYCalc.magnitude(vector) - radius;
  }

  /**
   * Unsigned, from 0 to π, so the order of the arguments does not matter. A zero vector gives NaN,
   * as does rounding that pushes the quotient beyond 1.
   */
  static angle(a: Vector2, b: Vector2): number {
    return Math.acos(XYCalc.dot(a, b) / (XYCalc.magnitude(a) * XYCalc.magnitude(b)));
  }

  static toData(vectors: Vector2[]): XY {
    return [Float32Array.from(vectors, ([x]) => x), Float32Array.from(vectors, ([, y]) => y)];
  }

  /** Adds `angle` to the bearing, in place. */
  static rotate(vector: Vector2, angle: number): void {
    if (!angle) return;
    // Both components are read first, because the second assignment needs the x that the first
    // overwrites.
    const [x, y] = vector;
    vector[0] = x * Math.cos(angle) + y * Math.sin(angle);
    vector[1] = -x * Math.sin(angle) + y * Math.cos(angle);
  }

  /**
   * Passing x first makes north 0: (1, 0) gives π/2, and (-1, 0) gives -π/2, which is lifted to
   * 3π/2.
   */
  static headingAngle([x, y]: Vector2): number {
    return (Math.atan2(x, y) + FULL_TURN) % FULL_TURN;
  }

  static fromDistanceAndHeading(distance: number, bearing: number): Vector2 {
    return [distance * Math.sin(bearing), distance * Math.cos(bearing)];
  }
}

/*
 * Computes with single three-element vectors, from plain arithmetic up to the attitude and heading
 * of a sensor. For a heading, `rotationMatrix` builds a level frame from the static acceleration
 * and a projection vector, `rotate` expresses the field in it, and `XYCalc` normalises the two
 * horizontal components. Apart from `addTo`, which writes into its target, the arithmetic leaves
 * its arguments unchanged.
 */
import type { Vector3 } from '#common/records/geometry';
import { ArrayUtil } from '../foundation/array.util';
import type { Vector2, XYZ } from '../foundation/types';
import { XYCalc } from './xy.calc';

/** Single three-axis vectors. A plane passes through the origin and is given by its normal. */
export class XYZCalc {
  static add(a: Vector3, b: Vector3): Vector3 {
    return [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
  }

  /** In place. */
  static addTo(target: Vector3, vector: Vector3): void {
    for (let axis = 0; axis < 3; axis++) target[axis] += vector[axis];
  }

  static subtract(a: Vector3, b: Vector3): Vector3 {
    return [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
  }

  static scale([x, y, z]: Vector3, factor: number): Vector3 {
    return [x * factor, y * factor, z * factor];
  }

  static divide([x, y, z]: Vector3, divisor: number): Vector3 {
    return [x / divisor, y / divisor, z / divisor];
  }

  static invert(vector: Vector3): Vector3 {
    return XYZCalc.scale(vector, -1);
  }

  static squared(vector: Vector3): number {
    return XYZCalc.dot(vector, vector);
  }

  static magnitude(vector: Vector3): number {
    return Math.sqrt(XYZCalc.squared(vector));
  }

  static distance(a: Vector3, b: Vector3): number {
    return XYZCalc.magnitude(XYZCalc.subtract(a, b));
  }

  static norm(vector: Vector3): Vector3 {
    return XYZCalc.divide(vector, XYZCalc.magnitude(vector));
  }

  static cross(a: Vector3, b: Vector3): Vector3 {
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
  }

  static dot(a: Vector3, b: Vector3): number {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
  }

  static angle(a: Vector3, b: Vector3): number {
    return Math.acos(XYZCalc.dot(a, b) / (XYZCalc.magnitude(a) * XYZCalc.magnitude(b)));
  }

  /** The angle between the down direction and a field of the given length. */
  static magAngle(staticAcc: Vector3, mag: Vector3, magLength: number): number {
    // `magLength` is taken as given. If it is shorter than the real field, the quotient can leave
    // the range -1 to 1 and the result is NaN.
    return Math.acos(-XYZCalc.dot(staticAcc, mag) / (XYZCalc.magnitude(staticAcc) * magLength));
  }

  /** The signed angle from `a` to `b` about `normal`. */
  static angleOnPlane(a: Vector3, b: Vector3, normal: Vector3): number {
    // The lengths of `a` and `b` scale both arguments alike and cancel, so only the normal needs
    // unit length. From (1, 0, 0) to (0, 1, 0) about (0, 0, 2) this is atan2(1, 0), or π/2.
    return Math.atan2(XYZCalc.dot(XYZCalc.cross(a, b), XYZCalc.norm(normal)), XYZCalc.dot(a, b));
  }

  /**
   * Dividing by the squared length allows a normal of any length. For (1, 2, 3) and (0, 0, 2) the
   * factor is 6 / 4 = 1.5, which removes (0, 0, 3) and leaves (1, 2, 0).
   */
  static closestPointOnPlane(vector: Vector3, plane: Vector3): Vector3 {
    return XYZCalc.subtract(vector, XYZCalc.scale(plane, XYZCalc.dot(plane, vector) / XYZCalc.squared(plane)));
  }

  /**
   * Signed: positive on the side the normal points to.
   */
  static distanceToPlane(vector: Vector3, plane: Vector3): number {
    return XYZCalc.dot(vector, plane) / XYZCalc.magnitude(plane);
  }

  static distanceToSphere(vector: Vector3, radius: number): number {
    return XYZCalc.magnitude(vector) - radius;
  }

  static interpolate(a: Vector3, b: Vector3, fraction: number): Vector3 {
    return XYZCalc.add(a, XYZCalc.scale(XYZCalc.subtract(b, a), fraction));
  }

  /** The level frame of the sensor, as the rows x, y and z. */
  static rotationMatrix(staticAcc: Vector3, projection: Vector3): [x: Vector3, y: Vector3, z: Vector3] {
    const z = XYZCalc.norm(XYZCalc.invert(staticAcc));
    // The cross product is level and at right angles to the projection. If the projection is
    // parallel to the static acceleration it is zero, and the frame becomes NaN.
    const y = XYZCalc.norm(XYZCalc.cross(z, projection));
    // y and z are perpendicular unit vectors, so their cross product already has length 1.
    return [XYZCalc.cross(y, z), y, z];
  }

  /**
   * Uses only the first two rows, so the component along the third is dropped.
   */
  static rotate(vector: Vector3, matrix: Vector3[]): Vector2 {
    return [XYZCalc.dot(matrix[0], vector), XYZCalc.dot(matrix[1], vector)];
  }

  /** The tilt-compensated heading as a unit vector (east, north). */
  static heading(staticAcc: Vector3, mag: Vector3, projection: Vector3): Vector2 {
    // The x row yields north and the y row east, hence the swap before normalising.
    const [north, east] = XYZCalc.rotate(mag, XYZCalc.rotationMatrix(staticAcc, projection));
    return XYCalc.norm([east, north]);
  }

  /**
   * The axis is perpendicular to both `projection` and `normal`, so reversing `normal` flips the
   * sign.
   */
  static roll(staticAcc: Vector3, projection: Vector3, normal: Vector3): number {
    return XYZCalc.angleOnPlane(staticAcc, projection, XYZCalc.cross(projection, normal));
  }

  /**
   * Unlike `angleOnPlane`, this does not normalise `normal`, which must have unit length. With a
   * length of 2, an angle of 45 degrees would come out as about 63.
   */
  static pitch(projection: Vector3, zeroPitch: Vector3, normal: Vector3): number {
    return Math.atan2(XYZCalc.dot(XYZCalc.cross(zeroPitch, projection), normal), XYZCalc.dot(zeroPitch, projection));
  }

  static toData(vectors: Vector3[]): XYZ {
    return ArrayUtil.fromXYZ(vectors);
  }

  /** Rodrigues' rotation, by the right-hand rule. */
  static rotateVector(vector: Vector3, axis: Vector3, angle: number): Vector3 {
    const unit = XYZCalc.norm(axis);
    const cos = Math.cos(angle);
    // `scale` returns a new vector, so the additions below do not touch the argument. The sine
    // term turns the vector sideways, and the last term restores the part along the axis that the
    // cosine shortened.
    const result = XYZCalc.scale(vector, cos);
    XYZCalc.addTo(result, XYZCalc.scale(XYZCalc.cross(unit, vector), Math.sin(angle)));
    XYZCalc.addTo(result, XYZCalc.scale(unit, XYZCalc.dot(unit, vector) * (1 - cos)));
    return result;
  }

  /**
   * The axis is chosen so that a positive angle moves `vector` closer to `towards`; a large angle
   * overshoots. Parallel or opposite vectors define no axis and give NaN.
   */
  static rotateToVector(vector: Vector3, towards: Vector3, angle: number): Vector3 {
    return XYZCalc.rotateVector(vector, XYZCalc.cross(vector, towards), angle);
  }
}

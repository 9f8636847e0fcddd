/*
 * Does arithmetic on paired x and y arrays, one element per sample, and derives bearings and
 * element-to-element changes from them. In-place methods return the pair they were given, so calls
 * can be nested, and a `to` form makes its copy first and then hands it to its in-place twin.
 * Scaling, squaring, lengths and rotation over whole arrays delegate to a `Part` form, which
 * covers `start` up to but not including `end`. Bearings follow the convention of `XYCalc`, so the
 * tangent is x over y.
 */
import { ArrayUtil } from '../foundation/array.util';
import type { AnyXY, BigXY, FloatArray, Vector2, XY } from '../foundation/types';
import { FloatCalc } from './float.calc';
import { FULL_TURN, XYCalc } from './xy.calc';

/**
 * Index 5 gives 4, while index 0 has no predecessor and gives 1. With a single element there is no
 * index 1, so a delta taken from it is NaN.
 */
const neighbour = (index: number) => (index === 0 ? 1 : index - 1);

/** Arrays of plane vectors. The arithmetic works in place; the `to` forms work on a copy. */
export class XYDataCalc {
  static add<T extends AnyXY>(data: T, vector: Vector2): T {
    data.forEach((values, axis) => FloatCalc.add(values, vector[axis]));
    return data;
  }

  static toAdd(data: AnyXY, vector: Vector2): XY {
    return XYDataCalc.add(ArrayUtil.copyXY(data), vector);
  }

  static adds<T extends AnyXY>(data: T, vectors: AnyXY): T {
    data.forEach((values, axis) => FloatCalc.adds(values, vectors[axis]));
    return data;
  }

  static toAdds(data: AnyXY, vectors: AnyXY): BigXY {
    return XYDataCalc.adds(ArrayUtil.copyBigXY(data), vectors);
  }

  static scale<T extends AnyXY>(data: T, factor: number): T {
    return XYDataCalc.scalePart(data, factor, 0, data[0].length);
  }

  static scalePart<T extends AnyXY>(data: T, factor: number, start: number, end: number): T {
    for (const values of data) FloatCalc.scalePart(values, factor, start, end);
    return data;
  }

  static toScale(data: AnyXY, factor: number): BigXY {
    return XYDataCalc.scale(ArrayUtil.copyBigXY(data), factor);
  }

  /**
   * (3, 4) becomes (0.6, 0.8). A vector of length 0 turns into NaN on both axes, because 0 is
   * divided by 0.
   */
  static norm<T extends AnyXY>(data: T): T {
    const [x, y] = data;
    for (let i = 0; i < x.length; i++) {
      const length = Math.sqrt(x[i] * x[i] + y[i] * y[i]);
      x[i] /= length;
      y[i] /= length;
    }
    return data;
  }

  static toNorm(data: AnyXY): XY {
    return XYDataCalc.norm(ArrayUtil.copyXY(data));
  }

  static divides<T extends AnyXY>(data: T, divisors: ArrayLike<number>): T {
    for (const values of data) FloatCalc.divides(values, divisors);
    return data;
  }

  static toDivides(data: AnyXY, divisors: ArrayLike<number>): XY {
    return XYDataCalc.divides(ArrayUtil.copyXY(data), divisors);
  }

  static sum([x, y]: AnyXY): Vector2 {
    return [FloatCalc.sum(x), FloatCalc.sum(y)];
  }

  static sumPart([x, y]: AnyXY, start: number, end: number): Vector2 {
    return [FloatCalc.sumPart(x, start, end), FloatCalc.sumPart(y, start, end)];
  }

  static square(data: AnyXY): Float32Array {
    return XYDataCalc.squarePart(data, 0, data[0].length);
  }

  /**
   * The result is counted from `start`: with 10 and 13 it holds three values, and its element 0
   * belongs to sample 10.
   */
  static squarePart([x, y]: AnyXY, start: number, end: number): Float32Array {
    const result = new Float32Array(end - start);
    for (let i = start; i < end; i++) result[i - start] = x[i] * x[i] + y[i] * y[i];
    return result;
  }

  static magnitude(data: AnyXY): Float32Array {
    return XYDataCalc.magnitudePart(data, 0, data[0].length);
  }

  static magnitudePart([x, y]: AnyXY, start: number, end: number): Float32Array {
    const result = new Float32Array(end - start);
    for (let i = start; i < end; i++) result[i - start] = Math.sqrt(x[i] * x[i] + y[i] * y[i]);
    return result;
  }

  /**
   * Negative for points inside the circle. `magnitude` fills a new array, so `data` keeps its
   * values.
   */
  static distanceToCircle(data: AnyXY, radius: number): Float32Array {
    return FloatCalc.subtract(XYDataCalc.magnitude(data), radius);
  }

  /**
   * The first argument sets the length, so the second must have at least as many elements; missing
   * ones would give NaN.
   */
  static distance([ax, ay]: AnyXY, [bx, by]: AnyXY): Float64Array {
    const result = new Float64Array(ax.length);
    for (let i = 0; i < ax.length; i++) result[i] = Math.sqrt((ax[i] - bx[i]) ** 2 + (ay[i] - by[i]) ** 2);
    return result;
  }

  /**
   * Parts are joined in argument order. `position` moves on only after both axes of a part are
   * written, which keeps x and y aligned.
   */
  static fuse(...parts: AnyXY[]): XY {
    const result = ArrayUtil.XY(parts.reduce((length, [x]) => length + x.length, 0));
    let position = 0;
    for (const [x, y] of parts) {
      result[0].set(x, position);
      result[1].set(y, position);
      position += x.length;
    }
    return result;
  }

  static slice<Axis extends FloatArray>([x, y]: AnyXY<Axis>, start: number, end?: number): AnyXY<Axis> {
    return [ArrayUtil.copy(x, start, end), ArrayUtil.copy(y, start, end)];
  }

  /** Adds `angle` to every bearing. */
  static rotate<T extends AnyXY>(data: T, angle: number): T {
    return XYDataCalc.rotatePart(data, angle, 0, data[0].length);
  }

  static rotatePart<T extends AnyXY>(data: T, angle: number, start: number, end: number): T {
    // An angle of 0 skips the loop. NaN is falsy too, so it leaves the data unchanged instead of
    // spreading through it.
    if (!angle) return data;
    const [x, y] = data;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    for (let i = start; i < end; i++) {
      // The old x is kept because the next line overwrites it while y still needs it. A quarter
      // turn takes north (0, 1) to east (1, 0).
      const east = x[i];
      x[i] = east * cos + y[i] * sin;
      y[i] = -east * sin + y[i] * cos;
    }
    return data;
  }

  static toRotate(data: AnyXY, angle: number): BigXY {
    return XYDataCalc.rotate(ArrayUtil.copyBigXY(data), angle);
  }

  /** The change from the element before; the first is compared with the second. */
  static delta(values: FloatArray, index: number): number {
    return Math.abs(values[index] - values[neighbour(index)]);
  }

  /**
   * The shorter way round, from 0 to π. Bearings 0.1 and 6.2 differ by 6.1, which exceeds π, so
   * the answer is 2π - 6.1, about 0.18.
   */
  static angleDelta(angles: FloatArray, index: number): number {
    const delta = XYDataCalc.delta(angles, index) % FULL_TURN;
    return delta > Math.PI ? FULL_TURN - delta : delta;
  }

  /**
   * The straight-line distance between neighbouring vectors, not an angle; for unit vectors it
   * runs from 0 to 2. The signs dropped by `delta` do not matter, since they are squared.
   */
  static headingDelta([x, y]: AnyXY, index: number): number {
    return XYCalc.magnitude([XYDataCalc.delta(x, index), XYDataCalc.delta(y, index)]);
  }

  /** Bearings from 0 to a full turn. */
  static headingAngle<Axis extends FloatArray>(data: AnyXY<Axis>): Axis {
    const angles = XYDataCalc.atan2(data);
    // West arrives as -π/2 and leaves as 3π/2. The remainder brings bearings that were already
    // positive back below a full turn.
    for (let i = 0; i < angles.length; i++) angles[i] = (angles[i] + FULL_TURN) % FULL_TURN;
    return angles;
  }

  /**
   * A ratio alone cannot tell opposite directions apart, so the offsets carry the missing half
   * turn. For (-1, -1) the ratio is 1, with an arctangent of π/4, and the offset of -π makes it
   * -3π/4.
   */
  static atan2<Axis extends FloatArray>([x, y]: AnyXY<Axis>): Axis {
    const ratios = ArrayUtil.like(x);
    const offsets = new Float64Array(x.length);
    for (let i = 0; i < x.length; i++) {
      // Dividing by 0 is avoided here, and the offset holds the whole quarter turn: π/2 for east,
      // -π/2 for west and 0 for a zero vector.
      if (y[i] === 0) {
        offsets[i] = (Math.sign(x[i]) * Math.PI) / 2;
        continue;
      }
      ratios[i] = x[i] / y[i];
      if (y[i] < 0) offsets[i] = x[i] < 0 ? -Math.PI : Math.PI;
    }
    return FloatCalc.atan2(ratios, offsets);
  }
}

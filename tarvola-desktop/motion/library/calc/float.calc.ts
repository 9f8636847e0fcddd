import { ArrayUtil, type TypedArray } from '../foundation/array.util';
import type { FloatArray } from '../foundation/types';
import { BasicCalc } from './basic.calc';

/** How far a mean sample interval may be off. */
const JITTER = 0.005;

/** One-dimensional arrays. The arithmetic works in place; the `to` forms work on a copy. */
export class FloatCalc {
  static readonly sum = BasicCalc.sum;
  static readonly average = BasicCalc.average;
  static readonly median = BasicCalc.median;

  static sumPart(array: FloatArray, start: number, end: number): number {
    let sum = 0;
    for (let i = start; i < end; i++) sum += array[i];
    return sum;
  }

  /** Every `factor`-th element; the input itself when there is nothing to leave out. */
  static sample<T extends TypedArray>(array: T, factor: number): T {
    if (factor <= 1) return array;
    const result = ArrayUtil.like(array, Math.floor(array.length / factor));
    for (let i = 0; i < result.length; i++) result[i] = array[i * factor];
    return result;
  }

  static divide<T extends FloatArray>(array: T, divisor: number): T {
    for (let i = 0; i < array.length; i++) array[i] /= divisor;
    return array;
  }

  static divides<T extends FloatArray>(array: T, divisors: ArrayLike<number>): T {
    for (let i = 0; i < array.length; i++) array[i] /= divisors[i];
    return array;
  }

  static add<T extends FloatArray>(array: T, value: number): T {
    for (let i = 0; i < array.length; i++) array[i] += value;
    return array;
  }

  static adds<T extends FloatArray>(array: T, values: ArrayLike<number>): T {
    for (let i = 0; i < array.length; i++) array[i] += values[i];
    return array;
  }

  static subtract<T extends FloatArray>(array: T, value: number): T {
    return FloatCalc.add(array, -value);
  }

  static subtracts<T extends FloatArray>(array: T, values: ArrayLike<number>): T {
    for (let i = 0; i < array.length; i++) array[i] -= values[i];
    return array;
  }

  static scale<T extends FloatArray>(array: T, factor: number): T {
    return FloatCalc.scalePart(array, factor, 0, array.length);
  }

  static scalePart<T extends FloatArray>(array: T, factor: number, start: number, end: number): T {
    for (let i = start; i < end; i++) array[i] *= factor;
    return array;
  }

  static toDivide<T extends FloatArray>(array: T, divisor: number): T {
    return FloatCalc.divide(ArrayUtil.copy(array), divisor);
  }

  static toDivides<T extends FloatArray>(array: T, divisors: ArrayLike<number>): T {
    return FloatCalc.divides(ArrayUtil.copy(array), divisors);
  }

  static toAdd<T extends FloatArray>(array: T, value: number): T {
    return FloatCalc.add(ArrayUtil.copy(array), value);
  }

  static toSubtract<T extends FloatArray>(array: T, value: number): T {
    return FloatCalc.subtract(ArrayUtil.copy(array), value);
  }

  static toScale<T extends FloatArray>(array: T, factor: number): T {
    return FloatCalc.scale(ArrayUtil.copy(array), factor);
  }

  static abs<T extends FloatArray>(array: T): T {
    const result = ArrayUtil.like(array);
    for (let i = 0; i < array.length; i++) result[i] = Math.abs(array[i]);
    return result;
  }

  static root<T extends FloatArray>(array: T): T {
    const result = ArrayUtil.like(array);
    for (let i = 0; i < array.length; i++) result[i] = Math.sqrt(array[i]);
    return result;
  }

  /**
   * How many samples a centred window takes on each side. At common sample rates a window is a whole number of samples
   * but for the clock's jitter and odd samples, which must not make it narrower in some parts of a recording.
   */
  static halfWindow(window: number): number {
    return Math.max(0, Math.floor((window * (1 + JITTER)) / 2));
  }

  /** Centred; the ends hold the nearest full window's mean. An array shorter than the window gives its own mean. */
  static movingAverage(
    array: FloatArray,
    window: number,
    result: Float32Array = new Float32Array(array.length),
  ): Float32Array {
    const { length } = array;
    const half = FloatCalc.halfWindow(window);
    const width = 2 * half + 1;
    if (!(length >= width)) return result.fill(FloatCalc.average(array));

    const share = 1 / width;
    let sum = FloatCalc.sumPart(array, 0, width);
    result.fill(sum * share, 0, half + 1);
    for (let i = width; i < length; i++) {
      sum += array[i] - array[i - width];
      result[i - half] = sum * share;
    }
    return result.fill(sum * share, length - half);
  }

  static fuse<T extends TypedArray>(...arrays: T[]): T {
    const result = ArrayUtil.like(arrays[0], BasicCalc.sum(arrays.map((array) => array.length)));
    let position = 0;
    for (const array of arrays) {
      result.set(array, position);
      position += array.length;
    }
    return result;
  }

  /** The arctangent of each ratio, moved into its quadrant by the offset. */
  static atan2<T extends FloatArray>(ratios: T, offsets: ArrayLike<number>): T {
    const result = ArrayUtil.like(ratios);
    for (let i = 0; i < ratios.length; i++) result[i] = Math.atan(ratios[i]) + offsets[i];
    return result;
  }
}

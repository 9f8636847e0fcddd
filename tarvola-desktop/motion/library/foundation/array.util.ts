import type { Vector3 } from '#common/records/geometry';
import type { AnyXY, BigXY, FloatArray, XY, XYZ } from './types';

export type TypedArray = FloatArray | Int8Array;

const fractionToAmount = (fraction: number, length: number) => Math.round(length * Math.min(fraction, 1));

export class ArrayUtil {
  static index(length: number): number[] {
    return Array.from({ length }, (_, i) => i);
  }

  /** A zero-filled array with the element type of `model`. */
  static like<T extends TypedArray>(model: T, length = model.length): T {
    return Reflect.construct(model.constructor, [length]);
  }

  /** A copy that keeps the element type; the bounds are those of `slice`. */
  static copy<T extends TypedArray>(array: T, start?: number, end?: number): T {
    return Reflect.construct(array.constructor, [array.subarray(start, end)]);
  }

  /** Builds something for each of the three axes. */
  static perAxis<T>(build: (axis: number) => T): [x: T, y: T, z: T] {
    return [build(0), build(1), build(2)];
  }

  static fromXYZ(points: Vector3[]): XYZ {
    return ArrayUtil.perAxis((axis) => Float32Array.from(points, (point) => point[axis]));
  }

  static XYZ(length: number): XYZ {
    return ArrayUtil.perAxis(() => new Float32Array(length));
  }

  static XY(length: number): XY {
    return [new Float32Array(length), new Float32Array(length)];
  }

  static BigXY(length: number): BigXY {
    return [new Float64Array(length), new Float64Array(length)];
  }

  static N(length: number, count: number): Float32Array[] {
    return Array.from({ length: count }, () => new Float32Array(length));
  }

  static copyXYZ(samples: XYZ): XYZ {
    return ArrayUtil.perAxis((axis) => new Float32Array(samples[axis]));
  }

  /** Views on a stretch of the samples, not copies. */
  static viewXYZ([x, y, z]: XYZ, start: number, end: number): XYZ {
    return [x.subarray(start, end), y.subarray(start, end), z.subarray(start, end)];
  }

  static copyXY([x, y]: AnyXY): XY {
    return [new Float32Array(x), new Float32Array(y)];
  }

  static copyBigXY([x, y]: AnyXY): BigXY {
    return [new Float64Array(x), new Float64Array(y)];
  }

  /** Arrays that reach a worker without a copy; all threads see each other's writes. */
  static sharedBigXY(length: number): BigXY {
    const axis = () => new Float64Array(new SharedArrayBuffer(length * Float64Array.BYTES_PER_ELEMENT));
    return [axis(), axis()];
  }

  static shareBigXY([x, y]: BigXY): BigXY {
    const shared = ArrayUtil.sharedBigXY(x.length);
    shared[0].set(x);
    shared[1].set(y);
    return shared;
  }

  /** Evenly spaced indices from the first to the last. */
  static splitIndices(length: number, amount: number): number[] {
    const factor = amount > 1 ? (length - 1) / (amount - 1) : 0;
    return Array.from({ length: amount }, (_, i) => Math.round(i * factor));
  }

  /** Parts that share their boundary element, so that every pair of neighbours lies in exactly one. */
  static splitAmount<T>(list: T[], amount?: number): T[][] {
    if (list.length < 2) return [];
    const bounds = ArrayUtil.splitIndices(list.length, Math.min(amount || 1, list.length - 1) + 1);
    return bounds.slice(1).map((end, i) => list.slice(bounds[i], end + 1));
  }

  static splitFraction<T>(list: T[], fraction: number): T[][] {
    return ArrayUtil.splitAmount(list, Math.round(1 / Math.min(fraction, 1)));
  }

  static splitPercent<T>(list: T[], percent: number): T[][] {
    return ArrayUtil.splitFraction(list, percent / 100);
  }

  static sampleAmount<T>(list: ArrayLike<T>, amount: number): T[] {
    return ArrayUtil.splitIndices(list.length, Math.min(amount, list.length)).map((i) => list[i]);
  }

  static sampleFraction<T>(list: ArrayLike<T>, fraction: number): T[] {
    return ArrayUtil.sampleAmount(list, fractionToAmount(fraction, list.length));
  }

  static samplePercent<T>(list: ArrayLike<T>, percent: number): T[] {
    return ArrayUtil.sampleFraction(list, percent / 100);
  }

  static sampleAmounts<T>(lists: ArrayLike<T>[], amount: number): T[][] {
    return lists.map((list) => ArrayUtil.sampleAmount(list, amount));
  }
}

import type { XYZ } from './types';

/*
 * Room for results that live no longer than the work on one chunk: fresh memory for each of them would cost more than
 * the arithmetic that fills it. What a supply hands out is not cleared, and the next call hands it out again.
 */

export type Supply<Lists> = (length: number) => Lists;

export function reusedList<List extends { length: number; subarray(start: number, end: number): List }>(
  List: new (length: number) => List,
): Supply<List> {
  let list = new List(0);
  return (length) => {
    if (list.length < length) list = new List(length);
    return list.subarray(0, length);
  };
}

export function reusedXYZ(): Supply<XYZ> {
  const axes = [Float32Array, Float32Array, Float32Array].map((List) => reusedList<Float32Array>(List));
  return (length) => [axes[0](length), axes[1](length), axes[2](length)];
}

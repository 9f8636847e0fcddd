import { Check } from './check';

export type Range = readonly [least: number, most: number];

/** A field that is left out passes; null counts as 0. */
export function checkRange(value: number | null | undefined, [least, most]: Range, error: string): void {
  Check.do(value === undefined || (Number(value) >= least && Number(value) <= most), error);
}

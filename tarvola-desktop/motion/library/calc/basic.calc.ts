import type { NumberList } from '../foundation/types';

export class BasicCalc {
  static sum(list: ArrayLike<number>): number {
    let sum = 0;
    for (let i = 0; i < list.length; i++) sum += list[i];
    return sum;
  }

  static average(list: ArrayLike<number>): number {
    return BasicCalc.sum(list) / list.length;
  }

  /** Sorts the list itself. Of two middle values it answers the upper. */
  static median(list: NumberList): number {
    if (Array.isArray(list)) list.sort((a, b) => a - b);
    else list.sort();
    return list[Math.floor(list.length / 2)];
  }

  static fraction(start: number, end: number, between: number): number {
    return (between - start) / (end - start);
  }

  static dateFraction(start: string, end: string, between: string): number {
    return BasicCalc.fraction(Date.parse(start), Date.parse(end), Date.parse(between));
  }

  static indexFraction(list: ArrayLike<unknown>, fraction: number): number {
    return fraction * (list.length - 1);
  }

  static interpolate(start: number, end: number, fraction: number): number {
    return start + (end - start) * fraction;
  }

  /** Takes a fractional index apart. */
  static extrapolate(position: number): { index: number; fraction: number } {
    const index = Math.floor(position);
    return { index, fraction: position - index };
  }
}

import { DateTime } from 'luxon';
import { FIRST_YEAR } from '#common/parameters/value-types';
import { twoDigits } from '#common/text';

/** Devices count days and seconds from here. */
export const DEVICE_EPOCH = DateTime.utc(FIRST_YEAR);

/** The units in which a time span is shown and edited, largest first. `inNext` is the count of the next smaller one. */
export const TIME_UNITS = [
  { label: 'Year', symbol: 'y', length: 31_536_000_000, inNext: 12 },
  { label: 'Month', symbol: 'mo', length: 2_592_000_000, inNext: 30 },
  { label: 'Day', symbol: 'd', length: 86_400_000, inNext: 24 },
  { label: 'Hour', symbol: 'h', length: 3_600_000, inNext: 60 },
  { label: 'Minute', symbol: 'm', length: 60_000, inNext: 60 },
  { label: 'Second', symbol: 's', length: 1000, inNext: 1000 },
  { label: 'Millisecond', symbol: 'ms', length: 1, inNext: 1 },
] as const;

/** One count for each time unit; each takes what the larger ones leave. */
export function splitTimeSpan(milliseconds: number): number[] {
  let rest = milliseconds;
  return TIME_UNITS.map(({ length }) => {
    const count = Math.floor(rest / length);
    rest -= count * length;
    return count;
  });
}

/** "05:30" for 330 and for -330. */
export function hoursAndMinutes(minutes: number): string {
  const size = Math.abs(minutes);
  return `${twoDigits(Math.floor(size / 60))}:${twoDigits(size % 60)}`;
}

export const MINUTES_PER_QUARTER = 15;

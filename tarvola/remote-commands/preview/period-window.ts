import { isPositiveNumber, positive } from '../model/schedule-frame';
import { MAX_PERIOD_MINUTES } from '#common/records/schedules/schedule-bounds';

/** The active window of a period, in minutes. It may run past the period's end into the next one. */
export interface ActiveWindow {
  offset: number;
  duration: number;
}

export interface Segment {
  left: number;
  width: number;
}

export function inactiveSegments({ offset, duration }: ActiveWindow, periodLength: number | undefined): Segment[] {
  if (!periodLength) return [];
  const end = offset + duration;
  if (end > periodLength) return [{ left: end - periodLength, width: positive(offset - (end - periodLength)) }];
  return [
    { left: 0, width: positive(offset) },
    { left: end, width: periodLength - end },
  ];
}

/** Where the steps through a window fall in its period. The window's end is not among them. */
export function stepPositions({ offset, duration }: ActiveWindow, step?: number, periodLength?: number): number[] {
  if (!isPositiveNumber(step) || !isPositiveNumber(periodLength)) return [];
  // No sound rule has more than one step a minute; a file may hold anything.
  const length = Math.min(Math.ceil(duration / step), MAX_PERIOD_MINUTES);
  return Array.from({ length }, (_, number) => (offset + number * step) % periodLength);
}

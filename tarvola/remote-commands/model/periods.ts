import { isPositiveNumber, msToMin, positive, type TimeRange } from './schedule-frame';

/** The periods of a repeating rule that matter to a range of time. */
export interface PeriodWindow {
  startMs: number;
  startRangeMs: number;
  endRangeMs: number;
  intervalMs: number;
  startInterval: number;
  /** The first period that is left out. */
  endInterval: number;
}

/** The piece of an active window that lies in a range, in minutes. */
export interface Timespan {
  offset: number;
  duration: number;
  /** Of the whole range. */
  length: number;
}

/** No device repeats anything faster than once a second, and a file that says so would keep the page counting for ever. */
const isStep = (milliseconds: number) => isPositiveNumber(milliseconds) && milliseconds >= 1000;

/** Nothing when the rule and the range do not meet. */
export function periodWindow(rule: TimeRange, intervalMs: number, range: TimeRange): PeriodWindow | undefined {
  const doMeet = range.start <= rule.end && range.end >= rule.start;
  if (!doMeet || !isStep(intervalMs)) return undefined;
  return {
    startMs: rule.start,
    startRangeMs: range.start,
    endRangeMs: range.end,
    intervalMs,
    startInterval: positive(Math.floor((range.start - rule.start) / intervalMs)),
    endInterval: Math.ceil((Math.min(range.end, rule.end) - rule.start) / intervalMs),
  };
}

/** Begins one period early, since a window may reach over from there. */
export function* periodStarts(window: PeriodWindow | undefined): Generator<number> {
  if (!window) return;
  for (let period = positive(window.startInterval - 1); period < window.endInterval; period++) {
    yield window.startMs + period * window.intervalMs;
  }
}

/**
 * Of the instants `start`, `start + step` … before `start + length`, numbered from 0, those that lie in the range:
 * the number of the first, and how many there are.
 */
export function stepsInRange(start: number, length: number, step: number, range: TimeRange) {
  if (!isStep(step)) return { first: 0, count: 0 };
  const first = positive(Math.ceil((range.start - start) / step));
  const end = Math.ceil(Math.min(length, range.end - start) / step);
  return { first, count: positive(end - first) || 0 };
}

/** An active window clipped to the range; no entry when nothing of it is left. */
export function clipToRange(start: number, length: number, range: TimeRange): Timespan[] {
  const from = Math.max(start, range.start);
  const to = Math.min(start + length, range.end);
  if (!(from < to)) return [];
  return [
    { offset: msToMin(from - range.start), duration: msToMin(to - from), length: msToMin(range.end - range.start) },
  ];
}

import { DateTime } from 'luxon';
import { asUtcDate } from '#web/shared/dates/date-time';

// Schedule arithmetic runs on UTC instants in milliseconds, so that its results are the same in every time zone.

export const MINUTE_MS = 60_000;
export const DAY_MS = 86_400_000;

/** `end` is the last millisecond. */
export interface TimeRange {
  start: number;
  end: number;
}

export const minToMs = (minutes: number): number => minutes * MINUTE_MS;
export const msToMin = (milliseconds: number): number => milliseconds / MINUTE_MS;
export const positive = (value: number): number => Math.max(value, 0);

/** Files and templates may hold anything where a step or a length is expected. */
export function isPositiveNumber(value: unknown): value is number {
  return typeof value === 'number' && value > 0 && Number.isFinite(value);
}

/** The day or the month that holds an instant. */
export function getRange(instant: number, unit: 'day' | 'month'): TimeRange {
  const time = DateTime.fromMillis(instant, { zone: 'utc' });
  return { start: time.startOf(unit).toMillis(), end: time.endOf(unit).toMillis() };
}

export function daysOfMonth(instant: number): TimeRange[] {
  const { start, end } = getRange(instant, 'month');
  return Array.from({ length: (end + 1 - start) / DAY_MS }, (_, day) => ({
    start: start + day * DAY_MS,
    end: start + (day + 1) * DAY_MS - 1,
  }));
}

/** The beginning of the day that a rule's date text names, whatever follows the date; NaN without a date. */
export function ruleDay(text: string | null | undefined): number {
  return Date.parse(`${text?.slice(0, 10)}T00:00:00Z`);
}

/** From the beginning of a rule's first day to the end of its last. */
export function ruleDays(rule: { startTime?: string; endTime?: string }): TimeRange {
  return { start: ruleDay(rule.startTime), end: ruleDay(rule.endTime) + DAY_MS - 1 };
}

/** The user's clock time, written as UTC. */
export function wallClockNow(): DateTime {
  return asUtcDate();
}

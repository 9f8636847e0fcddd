import type { DateTime } from 'luxon';
import { twoDigits } from '#common/text';
import { ruleDay } from '../model/schedule-frame';
import { DAY_MINUTES, WEEK_MINUTES } from '../model/schedule-limits';

/** A rule's start: its text, or a date that is read in its own zone. A weekly period begins on its weekday. */
export type StartDate = string | DateTime | null | undefined;

export const WEEKDAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'];

/** "08:30". The hours do not wrap at 24. */
export function timeText(minutes: number): string {
  return [minutes / 60, minutes % 60].map((part) => twoDigits(Math.floor(part))).join(':');
}

/** The seven short names, from the start date's weekday on. */
export function weekdayNames(startDate: StartDate): string[] {
  const weekday = typeof startDate === 'string' ? new Date(ruleDay(startDate)).getUTCDay() : startDate?.weekday;
  const first = weekday === undefined || Number.isNaN(weekday) ? 0 : (weekday + 6) % 7;
  return [...WEEKDAYS.slice(first), ...WEEKDAYS.slice(0, first)];
}

/** A point of a period: "Wed 08:30" in a week, else the time text. */
export function periodLabel(minutes: number, periodLength: number | undefined, startDate: StartDate): string {
  if (periodLength !== WEEK_MINUTES) return timeText(minutes);
  return `${weekdayNames(startDate)[Math.floor(minutes / DAY_MINUTES) % 7]} ${timeText(minutes % DAY_MINUTES)}`;
}

export function nextDayLabel(minutes: number): string {
  return `${timeText(minutes)} (+1d)`;
}

/** The weekdays or hours that are spread evenly over a period's bar. */
export function periodTitles(periodLength: number | undefined, startDate: StartDate): string[] {
  if (periodLength === WEEK_MINUTES) return weekdayNames(startDate);
  const hours = Math.round((periodLength ?? 0) / 60);
  const step = Math.max(Math.floor(hours / 24), 1);
  return Array.from({ length: step > 1 ? 24 : hours }, (_, position) => String(position * step));
}

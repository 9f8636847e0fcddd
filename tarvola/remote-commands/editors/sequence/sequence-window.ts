import { type DurationFields, joinMinutes, splitMinutes } from '../../model/duration-text';
import { positive } from '../../model/schedule-frame';
import { DAY_MINUTES, WEEK_MINUTES } from '../../model/schedule-limits';
import { nextDayLabel, periodLabel, type StartDate } from '../../preview/period-texts';
import type { ActiveWindow } from '../../preview/period-window';

// The fields of a start or an end. Their `day` is the weekday's position in a weekly period, and 0 in any other.

export function isDailyOrWeekly(period: number): boolean {
  return period === DAY_MINUTES || period === WEEK_MINUTES;
}

export function startFields({ offset }: ActiveWindow, period: number): DurationFields {
  return period === WEEK_MINUTES ? splitMinutes(offset % period) : splitMinutes(offset, true);
}

export function endFields({ offset, duration }: ActiveWindow, period: number): DurationFields {
  const end = offset + duration;
  return startFields({ offset: period === DAY_MINUTES && end > period ? end - period : end, duration }, period);
}

export function endText({ offset, duration }: ActiveWindow, period: number, startDate: StartDate): string {
  const end = offset + duration;
  return period === DAY_MINUTES && end > period ? nextDayLabel(end - period) : periodLabel(end, period, startDate);
}

/** The end stays where it is; a start at or after it leaves one minute. */
export function withStart(window: ActiveWindow, fields: DurationFields, period: number): ActiveWindow {
  const end = window.offset + window.duration;
  const offset = Math.max(positive(end - period), Math.min(joinMinutes(fields), period - 1));
  return { offset, duration: Math.max(1, end - offset) };
}

/** In a day or a week, an end that is not after the start lies in the next period. */
export function withEnd({ offset }: ActiveWindow, fields: DurationFields, period: number): ActiveWindow {
  const hour = positive(fields.hour);
  if (!isDailyOrWeekly(period)) {
    return { offset, duration: Math.max(1, Math.min(joinMinutes({ ...fields, hour }), period) - offset) };
  }
  const timeOfDay = Math.min(positive(joinMinutes({ ...fields, hour, day: 0 })), DAY_MINUTES);
  const end = fields.day * DAY_MINUTES + timeOfDay;
  return { offset, duration: Math.max(1, (end <= offset ? end + period : end) - offset) };
}

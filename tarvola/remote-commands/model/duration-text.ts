import { DAY_MINUTES } from './schedule-limits';

export interface DurationFields {
  day: number;
  hour: number;
  minute: number;
}

/** Whole days, hours and minutes. With `foldDays` the hours take in the days. */
export function splitMinutes(minutes: number, foldDays = false): DurationFields {
  const day = foldDays ? 0 : Math.trunc(minutes / DAY_MINUTES);
  return { day, hour: Math.trunc(minutes / 60) - day * 24, minute: Math.trunc(minutes % 60) };
}

/** Half an hour may be typed as 0.5 hours. */
export function joinMinutes({ day, hour, minute }: DurationFields): number {
  return Math.round(day * DAY_MINUTES + hour * 60 + minute);
}

/** "1d 2h" from `{ d: 1, h: 2, m: 0 }`. When every part is 0, the last one stands alone. */
export function unitsText(parts: Record<string, number>): string {
  const all = Object.entries(parts);
  const shown = all.filter(([, count]) => count !== 0);
  return (shown.length > 0 ? shown : all.slice(-1)).map(([unit, count]) => `${count}${unit}`).join(' ');
}

/** "1d 1h 30m". */
export function minutesText(minutes: number, foldDays = false): string {
  const { day, hour, minute } = splitMinutes(minutes, foldDays);
  return unitsText({ d: day, h: hour, m: minute });
}

/** As `minutesText`, but "45 min" below one hour. */
export function intervalText(minutes: number): string {
  return minutes > 0 && minutes < 60 ? `${Math.trunc(minutes)} min` : minutesText(minutes);
}

/** "1d 1h 1m 1s". */
export function secondsText(seconds: number): string {
  const { day, hour, minute } = splitMinutes(seconds / 60);
  return unitsText({ d: day, h: hour, m: minute, s: Math.trunc(seconds % 60) });
}

/*
 * Converts between milliseconds, ISO texts, microseconds and device seconds, and does arithmetic
 * on them. Most of it reduces a value to milliseconds first and works in UTC; `numbers` and the
 * file timestamp are the ones that give local time. Methods name `TimeUtil` instead of `this`, so
 * they can be passed on as plain functions. The timer and log methods only forward to `LogUtil`,
 * which holds that state.
 */
import { twoDigits } from '#common/text';
import { LogUtil } from './log.util';
import { logDurationString } from './logging/log-duration';

/** Milliseconds since 1970, an ISO 8601 text or a date. */
export type TimeValue = number | string | Date;

export interface TimeNumbers {
  year: number;
  /** 1 to 12. */
  month: number;
  day: number;
  hours: number;
  minutes: number;
  seconds: number;
  millies: number;
}

const dayLength = 86_400_000;
const year2000 = 946_684_800_000;
const monthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

const toTime = (value?: TimeValue) => TimeUtil.toDate(value).getTime();

/**
 * A time is milliseconds since 1970, a time text is ISO 8601 in UTC with milliseconds, and a device time is whole
 * seconds since 2000.
 */
export class TimeUtil {
  static now(): number {
    return Date.now();
  }

  static nowString(): string {
    return new Date().toISOString();
  }

  static nowMicro(): number {
    return Date.now() * 1000;
  }

  /** A date and time without a zone counts as local time (see `appendZ`); a text that is no date gives NaN. */
  static fromString(text: string): number {
    return Date.parse(text);
  }

  static toString(time: number): string {
    // Throws a RangeError for NaN, so a text that `fromString` could not read fails here and not
    // earlier.
    return new Date(time).toISOString();
  }

  static toDateString(time?: TimeValue): string {
    return TimeUtil.toDate(time).toISOString().slice(0, 10);
  }

  static toSecondsString(time: number): string {
    return `${TimeUtil.toString(time).slice(0, 19)}Z`;
  }

  static appendZ(text: string): string;
  static appendZ(text?: string): string | undefined;
  static appendZ(text?: string): string | undefined {
    // An empty or missing text comes back as it is; "2024-03-05T14:03:09" gains a Z and so is read
    // as UTC.
    return !text || text.endsWith('Z') ? text : `${text}Z`;
  }

  static toDate(value?: TimeValue): Date {
    // Only null and undefined mean now; 0 is kept and gives the start of 1970. A `Date` is copied,
    // so callers may change the result.
    return new Date(value ?? Date.now());
  }

  static _2000(): number {
    return year2000;
  }

  static to2000Seconds(time: number): number {
    // Rounds down: 1999 ms after the start of 2000 gives 1, and 1 ms before it gives -1.
    return Math.floor((time - year2000) / 1000);
  }

  static from2000Seconds(deviceTime: number): number {
    return year2000 + deviceTime * 1000;
  }

  static stringFrom2000Seconds(deviceTime: number): string {
    return TimeUtil.toString(TimeUtil.from2000Seconds(deviceTime));
  }

  static daysSince2000(text: string): number {
    // Whole days, counted from 0: noon on 2 January 2000 UTC gives 1.
    return Math.floor((TimeUtil.fromString(text) - year2000) / dayLength);
  }

  /** The erased state of a 32-bit field, which means that no time is set. */
  static isFF(deviceTime: number): boolean {
    return deviceTime === 0xffff_ffff;
  }

  static dayStart(value?: TimeValue): number {
    // `setUTCHours` changes the date in place and returns its milliseconds; `toDate` has made a
    // copy, so the caller's `Date` is untouched.
    return TimeUtil.toDate(value).setUTCHours(0, 0, 0, 0);
  }

  static dayStartString(time: TimeValue): string {
    return TimeUtil.toString(TimeUtil.dayStart(time));
  }

  static dayEnd(value?: TimeValue): number {
    return TimeUtil.dayStart(value) + dayLength - 1;
  }

  static isMicroString(text: string): boolean {
    // The length of "2024-03-05T14:03:09.123456Z"; with three fraction digits it would be 24.
    return text.length === 27;
  }

  static microsFromString(text: string): number {
    // Parsing yields whole milliseconds, so the last three digits are added by hand: a fraction of
    // .001234 gives 1 * 1000 + 234 = 1234 on top of the whole seconds.
    return TimeUtil.fromString(text) * 1000 + (TimeUtil.isMicroString(text) ? Number(text.slice(-4, -1)) : 0);
  }

  /** Six fraction digits, or three when the time is whole milliseconds. */
  static microsToMicroString(micros: number): string {
    const time = Math.floor(micros / 1000);
    // The part below a millisecond, 0 to 999 for whole input, as `floor` also rounds down before
    // 1970. For 1234 it is 234, and the text ends in ".001234Z".
    const rest = micros - time * 1000;
    const text = TimeUtil.toString(time);
    return rest === 0 ? text : `${text.slice(0, -1)}${String(rest).padStart(3, '0')}Z`;
  }

  static seconds(count: number): number {
    return count * 1000;
  }

  static minutes(count: number): number {
    return count * 60_000;
  }

  static hours(count: number): number {
    return count * 3_600_000;
  }

  static days(count: number): number {
    return count * dayLength;
  }

  static years(count: number): number {
    // Counts 365 days a year and ignores leap days, so it suits spans and not calendar dates.
    return count * 365 * dayLength;
  }

  static inSeconds(seconds: number): number {
    return Date.now() + seconds * 1000;
  }

  static fromNow(milliseconds: number): string {
    return TimeUtil.toString(Date.now() + milliseconds);
  }

  static addMillies(text: string, milliseconds: number): string {
    return TimeUtil.toString(TimeUtil.fromString(text) + milliseconds);
  }

  static duration(start: TimeValue, end: TimeValue): number {
    // Negative when `end` lies before `start`; the sort orders rely on that sign.
    return toTime(end) - toTime(start);
  }

  /** The part of a span that another, perhaps open, one covers. It ends before it starts when there is none. */
  static overlap(span: { startDate: string; endDate: string }, other: { startDate: string; endDate?: string | null }) {
    // An open end counts as the span's own. The later start and the earlier end win: 1 to 10 March
    // against an open span from 5 March gives 5 to 10 March, while 1 to 3 March against 5 to 8
    // March gives a start on the 5th and an end on the 3rd.
    const otherEnd = other.endDate || span.endDate;
    return {
      startDate: TimeUtil.duration(span.startDate, other.startDate) > 0 ? other.startDate : span.startDate,
      endDate: TimeUtil.duration(otherEnd, span.endDate) > 0 ? otherEnd : span.endDate,
    };
  }

  static isRecent(time: TimeValue | null | undefined, seconds: number): boolean {
    return time != null && Date.now() - toTime(time) < seconds * 1000;
  }

  /** Within the last 24 hours, whatever the calendar says. */
  static isToday(date: TimeValue): boolean {
    return Date.now() - toTime(date) < dayLength;
  }

  static deploymentDuration({ startDate, endDate }: { startDate: TimeValue; endDate?: TimeValue | null }): number {
    // A deployment without an end still runs, so it compares as longer than one that has ended.
    return endDate ? TimeUtil.duration(startDate, endDate) : Infinity;
  }

  static positionsDuration(positions: readonly { acquisitionTime: TimeValue }[]): number | undefined {
    if (positions.length === 0) return undefined;
    // Takes the first and last entries as they stand, so the list must be in time order; a single
    // position gives 0.
    return TimeUtil.duration(positions[0].acquisitionTime, positions[positions.length - 1].acquisitionTime);
  }

  static beginning(year: number, month = 1, day = 1): string {
    return `${year}-${TimeUtil.pad(month)}-${TimeUtil.pad(day)}T00:00:00.000Z`;
  }

  /**
   * The default day follows from the other two: year 2024 with month 2 ends on the 29th.
   */
  static end(year: number, month = 12, day = TimeUtil.daysInMonth(year, month)): string {
    return `${year}-${TimeUtil.pad(month)}-${TimeUtil.pad(day)}T23:59:59.999Z`;
  }

  static daysInMonth(year: number, month: number): number {
    // `Date.UTC` counts months from 0, so `month` points at the following one, and its day 0 is
    // the last day of the month asked for.
    return new Date(Date.UTC(year, month, 0)).getUTCDate();
  }

  static utcNumbers(value: TimeValue): TimeNumbers {
    const date = new Date(value);
    return {
      year: date.getUTCFullYear(),
      month: date.getUTCMonth() + 1,
      day: date.getUTCDate(),
      hours: date.getUTCHours(),
      minutes: date.getUTCMinutes(),
      seconds: date.getUTCSeconds(),
      millies: date.getUTCMilliseconds(),
    };
  }

  /** Like `utcNumbers`, in the computer's local time. */
  static numbers(value: TimeValue): TimeNumbers {
    const date = new Date(value);
    // Shifts the time by the zone's offset and then reads it as UTC. One hour east of UTC the
    // offset is -60, so an hour is added. The offset is taken for that very moment, which accounts
    // for daylight saving.
    return TimeUtil.utcNumbers(date.getTime() - TimeUtil.minutes(date.getTimezoneOffset()));
  }

  /** The local time for names of exported files, such as "2024-Mar-05_14-03-09". */
  static fileTimestamp(): string {
    const { year, month, day, hours, minutes, seconds } = TimeUtil.numbers(Date.now());
    const clock = [hours, minutes, seconds].map(TimeUtil.pad).join('-');
    return `${year}-${TimeUtil.monthString(month)}-${TimeUtil.pad(day)}_${clock}`;
  }

  static monthString(month: number): string {
    // Months outside 1 to 12 give an empty text.
    return monthNames[month - 1] ?? '';
  }

  static pad(value: number | string): string {
    return twoDigits(value);
  }

  static wait(milliseconds: number): Promise<void>;
  static wait<Value>(milliseconds: number, value: Value): Promise<Value>;
  static wait(milliseconds: number, value?: unknown): Promise<unknown> {
    return new Promise((resolve) => setTimeout(resolve, milliseconds, value));
  }

  static readonly logDurationString = logDurationString;

  /** The estimated milliseconds that remain. */
  static left(start: number, percent: number): number {
    const elapsed = Date.now() - start;
    // Assumes a steady pace: 30 s at 25 percent make 120 s in total, so 90 s remain. At 0 percent
    // there is nothing to estimate from, and the division would not give a finite number.
    return percent === 0 ? 0 : (elapsed * 100) / percent - elapsed;
  }

  static startTimer(): void {
    LogUtil.startTimer();
  }

  static log(title: string, inMilliseconds = false): void {
    LogUtil.time(title, inMilliseconds);
  }

  static logMs(title: string): void {
    TimeUtil.log(title, true);
  }
}

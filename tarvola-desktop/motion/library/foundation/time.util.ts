import { BasicCalc } from '../calc/basic.calc';
import { ArrayUtil } from './array.util';
import { LogUtil } from './log.util';
import type { TimeWindow } from './types';

const STRETCHES = 20;
/** Less than one lost sector adds to the mean interval of a whole read. */
const CLOCK_JITTER = 0.001;

type Timed = number | { time: number };

const timeOf = (entry: Timed) => (typeof entry === 'number' ? entry : entry.time);

/** Inside the library an instant is "motion time": milliseconds since 2000-01-01T00:00:00Z. */
export class TimeUtil {
  private static timerStart = 0;
  private static runStart = 0;

  /** What to add to a motion time to get Unix milliseconds. */
  static time2000(): number {
    return 946_684_800_000;
  }

  /** The wall clock in Unix milliseconds, for measuring only. */
  static now(): number {
    return Date.now();
  }

  static toDate(time: number): Date {
    return new Date(time + TimeUtil.time2000());
  }

  static fromDate(date: Date): number {
    return date.getTime() - TimeUtil.time2000();
  }

  static toIsoString(time: number): string {
    return TimeUtil.toDate(time).toISOString();
  }

  static fromString(date: string): number {
    return TimeUtil.fromDate(new Date(date));
  }

  static addMillies(date: string, milliseconds: number): string {
    return TimeUtil.toIsoString(TimeUtil.fromString(date) + milliseconds);
  }

  static seconds(count: number): number {
    return 1000 * count;
  }

  static minutes(count: number): number {
    return TimeUtil.seconds(60 * count);
  }

  static hours(count: number): number {
    return TimeUtil.minutes(60 * count);
  }

  static days(count: number): number {
    return TimeUtil.hours(24 * count);
  }

  /** Years of 365 days. */
  static years(count: number): number {
    return TimeUtil.days(365 * count);
  }

  /** Windows about `step` apart that cover the span; the last one is stretched to its end. */
  static splitWindow(start: number, end: number, window: number, step: number): TimeWindow[] {
    const movable = Math.max(0, end - start - window);
    const count = Math.round(movable / step) + 1;
    const stride = movable / count;
    return Array.from({ length: count }, (_, i) => {
      const windowStart = start + i * stride;
      return [windowStart, i === count - 1 ? end : windowStart + window];
    });
  }

  static startEnd(times: ArrayLike<Timed>): { startTime: number; endTime: number } {
    return { startTime: timeOf(times[0]), endTime: timeOf(times[times.length - 1]) };
  }

  static duration(times: ArrayLike<Timed>): number {
    const { startTime, endTime } = TimeUtil.startEnd(times);
    return endTime - startTime;
  }

  /** The mean interval. A gap in the recording does not count: it lies in the intervals of the sector before it. */
  static delta(times: Float64Array): number {
    const mean = TimeUtil.duration(times) / (times.length - 1);
    const bounds = ArrayUtil.splitIndices(times.length, Math.min(times.length, STRETCHES + 1));
    const usual = BasicCalc.median(
      bounds.slice(1).map((end, i) => (times[end] - times[bounds[i]]) / (end - bounds[i])),
    );
    return mean > usual * (1 + CLOCK_JITTER) ? usual : mean;
  }

  static _duration(startDate: string, endDate: string): number {
    return TimeUtil.fromString(endDate) - TimeUtil.fromString(startDate);
  }

  static mid(start: number, end: number): number {
    return start + (end - start) / 2;
  }

  static _mid(startDate: string, endDate: string): string {
    return TimeUtil.toIsoString(TimeUtil.mid(TimeUtil.fromString(startDate), TimeUtil.fromString(endDate)));
  }

  static wait<T>(milliseconds: number, value?: T): Promise<T | undefined> {
    return new Promise((resolve) => setTimeout(() => resolve(value), milliseconds));
  }

  static toLog(milliseconds: number): string {
    return `${Math.round(milliseconds / 1000)} secs`;
  }

  static startTimer(): void {
    TimeUtil.timerStart = TimeUtil.now();
  }

  /** Logs the time of one step and starts the timer for the next. */
  static log(title: string): void {
    LogUtil.do(`${title} in ${TimeUtil.toLog(TimeUtil.now() - TimeUtil.timerStart)}`);
    TimeUtil.startTimer();
  }

  static startLog(message: string): void {
    TimeUtil.runStart = TimeUtil.now();
    LogUtil.do(`${message} start`);
  }

  static endLog(message: string): void {
    LogUtil.do(`${message} done in ${TimeUtil.toLog(TimeUtil.now() - TimeUtil.runStart)}`);
  }
}

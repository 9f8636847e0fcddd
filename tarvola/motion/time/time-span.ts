/*
 * Converts between three forms of an interval: records with a start and an end date, windows of
 * ISO texts, and spans in milliseconds. Records become windows first and spans from there, and
 * durations and percentages are computed on spans.
 */
import { clamp } from '#common/clamp';
import { twoDigits } from '#common/text';
import { Translator } from '#web/shared/format/translator';

export const minute = 60_000;
export const hour = 60 * minute;
export const day = 24 * hour;

/** ISO texts. */
export interface TimeWindow {
  start: string;
  end: string;
}

/** Milliseconds since 1970. */
export interface TimeSpan {
  start: number;
  end: number;
}

interface Dated {
  startDate: string;
  endDate: string;
}

/**
 * Throws a RangeError for NaN, which is why `timeText` tests its number first.
 */
export function isoText(time: number): string {
  return new Date(time).toISOString();
}

/** "YYYY-MM-DD HH:MM:SS" in UTC; empty for what is no time. */
export function timeText(time: number): string {
  return Number.isFinite(time) ? Translator.utcDate(isoText(time)) : '';
}

/**
 * An unreadable text becomes NaN without an error, and so does a duration computed from it.
 */
export function toSpan({ start, end }: TimeWindow): TimeSpan {
  return { start: Date.parse(start), end: Date.parse(end) };
}

export function toWindow({ start, end }: TimeSpan): TimeWindow {
  return { start: isoText(start), end: isoText(end) };
}

export function windowOf({ startDate, endDate }: Dated): TimeWindow {
  return { start: startDate, end: endDate };
}

export function spanOf(record: Dated): TimeSpan {
  return toSpan(windowOf(record));
}

export function durationOf(record: Dated): number {
  const { start, end } = spanOf(record);
  return end - start;
}

/** From the earliest start to the latest end. */
export function enclosingWindow(records: readonly Dated[]): TimeWindow | undefined {
  // `reduce` without a first value throws on an empty list. The texts below are compared as
  // strings, which is the order of time only while they share one ISO form and zone.
  if (records.length === 0) return undefined;
  return records.map(windowOf).reduce((all, { start, end }) => ({
    start: start < all.start ? start : all.start,
    end: end > all.end ? end : all.end,
  }));
}

export function isWithin(time: number, { start, end }: TimeSpan): boolean {
  return time >= start && time <= end;
}

/** Where a span's ends lie between the bounds, from 0 to 100. */
export function toPercentages(span: TimeSpan | undefined, bounds: TimeSpan): { start: number; end: number } {
  const length = bounds.end - bounds.start;
  // Bounds without length would lead to a division by zero.
  if (!span || length <= 0) return { start: 0, end: 100 };
  const percentage = (time: number) => clamp(((time - bounds.start) / length) * 100, 0, 100);
  return { start: percentage(span.start), end: percentage(span.end) };
}

/**
 * The ends may come crossed: within 1000 to 3000, a start of 75 and an end of 25 give 1500 to
 * 2500.
 */
export function fromPercentages({ start, end }: { start: number; end: number }, bounds: TimeSpan): TimeSpan {
  const time = (percentage: number) => Math.round(bounds.start + ((bounds.end - bounds.start) * percentage) / 100);
  return { start: time(Math.min(start, end)), end: time(Math.max(start, end)) };
}

/** "2d 05h", or "0h 07m" below a day. */
export function formatDuration(milliseconds: number): string {
  // Whole hours of the entire duration, rounded down: 53 hours make 2 days, and 53 % 24 leaves
  // "05h".
  const hours = Math.floor(milliseconds / hour);
  return milliseconds >= day
    ? `${Math.floor(milliseconds / day)}d ${twoDigits(hours % 24)}h`
    : `${hours}h ${twoDigits(Math.floor((milliseconds % hour) / minute))}m`;
}

/** "YYYY-MM-DD" of an ISO text in UTC. */
export function utcDay(time: string): string {
  // Cuts without parsing, so the text must already be in UTC.
  return time.slice(0, 10);
}

/*
 * Turns a rule's stored values into the short texts of its title row and pop-ups.
 */
import { intervalText } from '../../model/duration-text';
import type { DraftRule } from '../../model/rule-map';
import { DAY_MINUTES, WEEK_MINUTES } from '../../model/schedule-limits';

/**
 * The pair of dates that marks a rule as permanent; callers pass it in because it can differ from
 * the usual constants.
 */
export interface PermanentDates {
  startTime: string;
  endTime: string;
}

/** A time stamp on a permanent date counts too. */
export function isPermanent(rule: DraftRule, permanent: PermanentDates): boolean {
  return !!rule.startTime?.startsWith(permanent.startTime) && !!rule.endTime?.startsWith(permanent.endTime);
}

/**
 * A missing date leaves its side empty, so a rule with only a start reads "2024-05-10 -> ".
 */
export function datesText({ startTime, endTime }: DraftRule): string {
  return [startTime, endTime].map((time) => time?.slice(0, 10) ?? '').join(' -> ');
}

export function durationSummary(rule: DraftRule, permanent: PermanentDates): string {
  return isPermanent(rule, permanent) ? 'Permanent' : datesText(rule);
}

/**
 * A period of 0 gives an empty text, just like a missing one.
 */
export function customRepeatText(periodLength: number | undefined): string {
  return periodLength ? intervalText(periodLength) : '';
}

export function repeatSummary(periodLength: number | undefined): string {
  if (periodLength === DAY_MINUTES) return 'Daily';
  return periodLength === WEEK_MINUTES ? 'Weekly' : customRepeatText(periodLength);
}

/**
 * Null and undefined mean the default, so they must be tested before 0, which means that nothing
 * is skipped.
 */
export function skipSummary(skipCount: number | null | undefined): string {
  if (skipCount == null) return 'Default Skip Count';
  return skipCount > 0 ? `Skip ${skipCount} positions` : 'Send Every Position';
}

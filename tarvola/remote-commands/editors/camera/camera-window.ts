import type { DateTime } from 'luxon';
import { clamp } from '#common/clamp';
import {
  DAY_SECONDS,
  permanentCameraTimes,
  readCameraTime,
  WEEK_SECONDS,
  writeCameraTime,
} from '../../model/camera-rule';
import { type DurationFields, joinMinutes, splitMinutes } from '../../model/duration-text';
import type { DraftCameraRule } from '../../model/rule-map';
import { DAY_MINUTES, WEEK_MINUTES } from '../../model/schedule-limits';
import type { ActiveWindow } from '../../preview/period-window';

// When a camera rule is active. Its start is a UTC instant: the day is the rule's first, the time of day opens the window.

export type RuleTimes = Required<Pick<DraftCameraRule, 'startTime' | 'endTime' | 'cycleTime' | 'onTime'>>;
export type TimedCameraRule = DraftCameraRule & RuleTimes;

const permanentYears = 25;

export function applyDefaultRuleValues(rule: DraftCameraRule): TimedCameraRule {
  const permanent = permanentCameraTimes();
  return {
    ...rule,
    startTime: rule.startTime || permanent.startTime,
    endTime: rule.endTime || permanent.endTime,
    cycleTime: rule.cycleTime || DAY_SECONDS,
    onTime: rule.onTime || DAY_SECONDS,
  };
}

export function isPermanentCameraRule({ startTime, endTime }: RuleTimes): boolean {
  return readCameraTime(startTime).plus({ years: permanentYears }) < readCameraTime(endTime);
}

/** "2026-03-10" for both ends; undefined where a time cannot be read. */
export function daysOf({ startTime, endTime }: RuleTimes): { startTime?: string; endTime?: string } {
  const dayOf = (time: string) => readCameraTime(time).toISODate() ?? undefined;
  return { startTime: dayOf(startTime), endTime: dayOf(endTime) };
}

export function windowOf({ startTime, onTime }: RuleTimes): ActiveWindow {
  const { hour, minute } = readCameraTime(startTime);
  return { offset: hour * 60 + minute || 0, duration: onTime / 60 };
}

/** `day` counts from the start's weekday, and is 0 unless the rule is weekly. */
export function endFieldsOf(rule: RuleTimes): DurationFields {
  const { offset, duration } = windowOf(rule);
  const end = offset + duration;
  const period = rule.cycleTime / 60;
  const hasClockHours = period === DAY_MINUTES || period === WEEK_MINUTES;
  return hasClockHours && end !== DAY_MINUTES ? splitMinutes(end % period) : splitMinutes(end, true);
}

/** A day that is missing, or the stored one, leaves its time as it is. */
export function withDays(rule: RuleTimes, days: { startTime?: string; endTime?: string }): DraftCameraRule {
  const start = days.startTime && atMinute(readCameraTime(days.startTime), windowOf(rule).offset);
  const isNewEnd = days.endTime && days.endTime !== daysOf(rule).endTime;
  return {
    startTime: start || rule.startTime,
    endTime: isNewEnd ? writeCameraTime(readCameraTime(days.endTime).endOf('day')) : rule.endTime,
  };
}

export function withWindow(rule: RuleTimes, { offset, duration }: ActiveWindow): DraftCameraRule {
  return { startTime: atMinute(startOf(rule), offset % DAY_MINUTES), onTime: duration * 60 };
}

/** The end stays where it is. */
export function withStart(rule: RuleTimes, start: DurationFields): DraftCameraRule {
  const offset = clamp(joinMinutes(start), 0, DAY_MINUTES - 1);
  return withWindow(rule, { offset, duration: minutesBetween(offset, endFieldsOf(rule), rule) });
}

export function withEnd(rule: RuleTimes, end: DurationFields): DraftCameraRule {
  return { onTime: minutesBetween(windowOf(rule).offset, end, rule) * 60 };
}

/** Active through the whole of each cycle, from midnight on. A custom cycle begins as a week. */
export function withWholeCycle(rule: RuleTimes, cycleTime = WEEK_SECONDS): DraftCameraRule {
  return { ...withWindow(rule, { offset: 0, duration: cycleTime / 60 }), cycleTime };
}

/** A window longer than its cycle would overlap the next one. A negative cycle is left to the schedule's checks. */
export function withCycle({ onTime }: RuleTimes, seconds: number): DraftCameraRule {
  const cycleTime = seconds || DAY_SECONDS;
  return { cycleTime, onTime: cycleTime > 0 ? Math.min(onTime, cycleTime) : onTime };
}

/** At most one cycle. An end that is not after the start lies in a later cycle. */
function minutesBetween(offset: number, end: DurationFields, { cycleTime }: RuleTimes): number {
  const period = Math.abs(cycleTime) / 60;
  const minutes = joinMinutes(end) - offset;
  return minutes > 0 ? Math.min(minutes, period) : period + (minutes % period);
}

/** A start from a file that cannot be read counts as today. */
function startOf({ startTime }: RuleTimes): DateTime {
  const start = readCameraTime(startTime);
  return start.isValid ? start : readCameraTime(permanentCameraTimes().startTime);
}

function atMinute(day: DateTime, minutes: number): string {
  return writeCameraTime(day.startOf('day').plus({ minutes }));
}

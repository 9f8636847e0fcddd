import { getTriggerLabel, isNonTimerTrigger, isPreviewableRule, readCameraTime } from './camera-rule';
import { clipToRange, periodStarts, type PeriodWindow, periodWindow, stepsInRange, type Timespan } from './periods';
import type { DraftCameraRule } from './rule-map';
import { daysOfMonth, getRange, isPositiveNumber, minToMs, type TimeRange } from './schedule-frame';

// What a camera does under one rule. A date is any instant, in milliseconds, of the wanted UTC day or month.

export interface Capture {
  millis: number;
  rule: DraftCameraRule;
}

export interface CameraTimespan extends Timespan {
  triggerLabel: string;
}

const onTimeMs = (rule: DraftCameraRule) => (rule.onTime ?? 0) * 1000;
const timerMs = (rule: DraftCameraRule) => minToMs(rule.mainTriggerValue ?? 0);

export function getCycleWindowMs(rule: DraftCameraRule, range: TimeRange): PeriodWindow | undefined {
  if (!isPreviewableRule(rule)) return undefined;
  const times = { start: readCameraTime(rule.startTime).toMillis(), end: readCameraTime(rule.endTime).toMillis() };
  return periodWindow(times, (rule.cycleTime ?? 0) * 1000, range);
}

/** The cycle window of a timer rule. */
export function getMs(rule: DraftCameraRule, range: TimeRange): PeriodWindow | undefined {
  const isTimer = rule.cameraScheduleRuleMainTrigger === 'TIMER' && isPositiveNumber(rule.mainTriggerValue);
  return isTimer ? getCycleWindowMs(rule, range) : undefined;
}

export function schedulesInRange(rule: DraftCameraRule, range: TimeRange): Capture[] {
  return [...periodStarts(getMs(rule, range))].flatMap((start) => {
    const { first, count } = stepsInRange(start, onTimeMs(rule), timerMs(rule), range);
    return Array.from({ length: count }, (_, step) => ({ millis: start + (first + step) * timerMs(rule), rule }));
  });
}

/** The last cycle may run past the rule's end; its captures count up to the end of that day. */
export function numberOfSchedulesInRange(rule: DraftCameraRule, range: TimeRange): number {
  const lastDayEnd = readCameraTime(rule.endTime).endOf('day').toMillis();
  const counted = { start: range.start, end: Math.min(range.end, lastDayEnd) };
  let total = 0;
  for (const start of periodStarts(getMs(rule, range))) {
    total += stepsInRange(start, onTimeMs(rule), timerMs(rule), counted).count;
  }
  return total;
}

export function schedulesInDay(rule: DraftCameraRule, date: number): Capture[] {
  return schedulesInRange(rule, getRange(date, 'day'));
}

export function numberOfSchedulesInDay(rule: DraftCameraRule, date: number): number {
  return numberOfSchedulesInRange(rule, getRange(date, 'day'));
}

export function numberOfSchedulesInMonth(rule: DraftCameraRule, date: number): number {
  return numberOfSchedulesInRange(rule, getRange(date, 'month'));
}

/** The active windows of a rule whose trigger is not the timer. */
export function timespanInRange(rule: DraftCameraRule, range: TimeRange): CameraTimespan[] {
  if (!isNonTimerTrigger(rule)) return [];
  const triggerLabel = getTriggerLabel(rule.cameraScheduleRuleMainTrigger);
  return [...periodStarts(getCycleWindowMs(rule, range))]
    .flatMap((start) => clipToRange(start, onTimeMs(rule), range))
    .map((timespan) => ({ ...timespan, triggerLabel }));
}

export function timespanInDay(rule: DraftCameraRule, date: number): CameraTimespan[] {
  return timespanInRange(rule, getRange(date, 'day'));
}

/** 1 for a day with an active window, else 0. */
export function numberOfTimespansInDay(rule: DraftCameraRule, date: number): number {
  return Math.min(timespanInDay(rule, date).length, 1);
}

/** The number of days with an active window. */
export function numberOfTimespansInMonth(rule: DraftCameraRule, date: number): number {
  return daysOfMonth(date).filter((day) => timespanInRange(rule, day).length > 0).length;
}

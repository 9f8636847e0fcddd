import { Injectable } from '@angular/core';
import type { ScheduleSequenceDto } from '#common/records/schedules/schedule';
import { type FixMarks, fixMarks } from './fix-marks';
import { clipToRange, periodStarts, type PeriodWindow, periodWindow, stepsInRange, type Timespan } from './periods';
import type { DraftRule } from './rule-map';
import { hasRate, type RateSettings } from './schedule-config';
import { DAY_MS, getRange, minToMs, ruleDay, ruleDays, type TimeRange, wallClockNow } from './schedule-frame';

export interface Fix extends FixMarks {
  millis: number;
}

/** A beacon has no rate; the previews mark its windows once an hour. */
const beaconMarkSeconds = 3600;

/** What a device does under one rule of a rule-based schedule. Dates are instants in milliseconds. */
@Injectable({ providedIn: 'root' })
export class CalendarCalculationService {
  /** Nothing while the rule cannot be evaluated, or when it does not meet the range. */
  getMs(rule: DraftRule, range: TimeRange, config: RateSettings): PeriodWindow | undefined {
    const isIncomplete = rule.sequences?.some(({ duration, fixRate }) => !duration || (hasRate(config) && !fixRate));
    return isIncomplete ? undefined : periodWindow(ruleDays(rule), minToMs(rule.periodLength ?? 0), range);
  }

  getIntervalMs(sequence: ScheduleSequenceDto, config: RateSettings) {
    return {
      fixIntervalMs: (hasRate(config) ? (sequence.fixRate ?? 0) : beaconMarkSeconds) * 1000,
      offsetMs: minToMs(sequence.offset ?? 0),
      durationMs: minToMs(sequence.duration),
    };
  }

  /** By period and sequence, not by time. */
  schedulesInRange(rule: DraftRule, range: TimeRange, config: RateSettings, fixPerTransmission?: number): Fix[] {
    return [...this.windows(rule, range, config)].flatMap(({ start, durationMs, fixIntervalMs }) => {
      const { first, count } = stepsInRange(start, durationMs, fixIntervalMs, range);
      return Array.from({ length: count }, (_, step) => ({
        millis: start + (first + step) * fixIntervalMs,
        ...fixMarks(first + step, rule.skipCount, fixPerTransmission),
      }));
    });
  }

  /** Skipped fixes count; those of the last period that fall after the rule's last day do not. */
  numberOfSchedulesInRange(rule: DraftRule, range: TimeRange, config: RateSettings): number {
    const counted = { start: range.start, end: Math.min(range.end, ruleDays(rule).end) };
    let total = 0;
    for (const { start, durationMs, fixIntervalMs } of this.windows(rule, range, config)) {
      total += stepsInRange(start, durationMs, fixIntervalMs, counted).count;
    }
    return total;
  }

  schedulesInDay(rule: DraftRule, date: number, config: RateSettings, fixPerTransmission?: number): Fix[] {
    return this.schedulesInRange(rule, getRange(date, 'day'), config, fixPerTransmission);
  }

  numberOfSchedulesInMonth(rule: DraftRule, date: number, config: RateSettings): number {
    return this.numberOfSchedulesInRange(rule, getRange(date, 'month'), config);
  }

  timespanInRange(rule: DraftRule, range: TimeRange, config: RateSettings): Timespan[] {
    return [...this.windows(rule, range, config)].flatMap(({ start, durationMs }) =>
      clipToRange(start, durationMs, range),
    );
  }

  timespanInDay(rule: DraftRule, date: number, config: RateSettings): Timespan[] {
    return this.timespanInRange(rule, getRange(date, 'day'), config);
  }

  /** The same day passes. */
  isEndDateAfterStartDate(start: string, end: string): boolean {
    return ruleDay(end) >= ruleDay(start);
  }

  /** Whether the rules together cover every day from today to the same day three years on. */
  hasRuleFromNowToThreeYears(rules: readonly DraftRule[]): boolean {
    const today = wallClockNow().startOf('day');
    const dayOf = (text?: string) => (text ? ruleDay(text) : today.toMillis());
    const spans = rules
      .map((rule) => ({ first: dayOf(rule.startTime), last: dayOf(rule.endTime) }))
      .filter(({ first, last }) => first <= last)
      .sort((one, other) => one.first - other.first);

    let firstUncovered = today.toMillis();
    for (const { first, last } of spans) {
      if (first <= firstUncovered) firstUncovered = Math.max(firstUncovered, last + DAY_MS);
    }
    return firstUncovered > today.plus({ years: 3 }).toMillis();
  }

  private *windows(rule: DraftRule, range: TimeRange, config: RateSettings) {
    const sequences = (rule.sequences ?? []).map((sequence) => this.getIntervalMs(sequence, config));
    for (const periodStart of periodStarts(this.getMs(rule, range, config))) {
      for (const { offsetMs, durationMs, fixIntervalMs } of sequences) {
        yield { start: periodStart + offsetMs, durationMs, fixIntervalMs };
      }
    }
  }
}

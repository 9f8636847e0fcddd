/*
 * Turns a list of draft rules into the texts that tell the user what is wrong with it.
 * `scheduleErrors` makes the checks that need the whole list or the current time, and calls
 * `valueErrors` for the number ranges of each rule. A check that passes leaves a value that is not
 * a string, and the last filter drops those, so an empty result means no objection.
 */
import { FIX_RATE_SECONDS, isWithin, MAX_PERIOD_MINUTES } from '#common/records/schedules/schedule-bounds';
import type { CalendarCalculationService } from '../../model/calendar-calculation.service';
import { type DraftRule, hasFields } from '../../model/rule-map';
import { hasRate, type ScheduleConfig } from '../../model/schedule-config';
import { ruleDays, wallClockNow } from '../../model/schedule-frame';

export const NO_RULE_MESSAGE = 'There is no rule';

interface Demands extends ScheduleConfig {
  needsThreeYears: boolean;
}

/** What is wrong with the rules of a rule-based schedule. */
export function scheduleErrors(rules: DraftRule[], demands: Demands, calendar: CalendarCalculationService): string[] {
  const now = wallClockNow().toMillis();
  const days = rules.map(ruleDays);
  // The first rule alone decides whether the schedule counts as started; until then the three-year
  // check is skipped.
  const isStarted = hasFields(rules[0]);
  // For the skip count, each filled rule is reduced to whether its count is missing. Counts 0 and
  // 3 agree, while 0 and a missing one give a set of size 2 and a message. The length test before
  // `every` matters because `every` is true for an empty list.
  const messages = [
    demands.isMandatory && rules.length <= 1 && !isStarted && NO_RULE_MESSAGE,
    isStarted &&
      demands.needsThreeYears &&
      !calendar.hasRuleFromNowToThreeYears(rules) &&
      'There should be always a rule applied between now and in 3 years time',
    ...rules.flatMap((rule) => [
      ...valueErrors(rule, demands),
      !!rule.startTime &&
        !!rule.endTime &&
        !calendar.isEndDateAfterStartDate(rule.startTime, rule.endTime) &&
        'End date should be after start date',
    ]),
    demands.hasSkipCount &&
      new Set(rules.filter(hasFields).map(({ skipCount }) => skipCount == null)).size > 1 &&
      'The default skip count has to apply to all rules or to none',
    rules.length > 0 && days.every(({ end }) => end < now) && 'Please select an end date in the future',
    rules.some(hasFields) &&
      !days.some(({ start, end }) => start <= now && now <= end) &&
      'There is no rule at the current date',
  ];
  return messages.filter((message) => typeof message === 'string');
}

/** A device could not carry these values out, or would do nothing. */
function valueErrors(rule: DraftRule, config: ScheduleConfig) {
  const { periodLength, skipCount } = rule;
  // Files and the cloud may hold null.
  const sequences = rule.sequences ?? [];
  const rate = config.hasCommunicationInterval ? 'Communication interval' : 'Fix rate';
  // Without a period there is no range to hold the sequences against, so such a rule gets no value
  // errors, not even for its skip count.
  if (periodLength == null) return [];
  return [
    !isWithin(periodLength, [1, MAX_PERIOD_MINUTES]) && 'Repeat interval is invalid',
    config.hasSkipCount &&
      skipCount != null &&
      !isWithin(skipCount, [0, config.maxSkipCount]) &&
      `Skip count should be between 0 and ${config.maxSkipCount}`,
    hasRate(config) &&
      sequences.some(({ fixRate }) => !isWithin(fixRate, FIX_RATE_SECONDS)) &&
      `${rate} should be between 1 minute and 31 days`,
    sequences.some(
      ({ offset, duration }) => !isWithin(offset, [0, periodLength - 1]) || !isWithin(duration, [0, periodLength]),
    ) && 'A sequence does not fit the repeat interval',
  ];
}

import type { CalendarCalculationService } from '../../model/calendar-calculation.service';
import { type DraftRule, hasFields } from '../../model/rule-map';
import { ruleDays, wallClockNow } from '../../model/schedule-frame';
import { MAX_PERIOD_MINUTES } from '../../model/schedule-limits';

export const NO_RULE_MESSAGE = 'There is no rule';

interface Demands {
  isMandatory: boolean;
  needsThreeYears: boolean;
}

/** What is wrong with the rules of a rule-based schedule. */
export function scheduleErrors(rules: DraftRule[], demands: Demands, calendar: CalendarCalculationService): string[] {
  const now = wallClockNow().toMillis();
  const days = rules.map(ruleDays);
  const isStarted = hasFields(rules[0]);
  const messages = [
    demands.isMandatory && rules.length <= 1 && !isStarted && NO_RULE_MESSAGE,
    isStarted &&
      demands.needsThreeYears &&
      !calendar.hasRuleFromNowToThreeYears(rules) &&
      'There should be always a rule applied between now and in 3 years time',
    ...rules.flatMap(({ periodLength = 0, startTime, endTime }) => [
      (periodLength > MAX_PERIOD_MINUTES || periodLength < 0) && 'Repeat interval is invalid',
      !!startTime &&
        !!endTime &&
        !calendar.isEndDateAfterStartDate(startTime, endTime) &&
        'End date should be after start date',
    ]),
    rules.length > 0 && days.every(({ end }) => end < now) && 'Please select an end date in the future',
    rules.some(hasFields) &&
      !days.some(({ start, end }) => start <= now && now <= end) &&
      'There is no rule at the current date',
  ];
  return messages.filter((message) => typeof message === 'string');
}

import type { CameraScheduleRuleMainTrigger } from '#common/records/enumerations/schedule';
import { capitalizeFirstLetter } from '#common/text';
import { DAY_SECONDS, WEEK_SECONDS } from '../../model/camera-rule';
import { intervalText, secondsText } from '../../model/duration-text';
import type { DraftCameraRule } from '../../model/rule-map';
import { DAY_MINUTES } from '../../model/schedule-limits';
import { nextDayLabel, periodLabel, timeText, weekdayNames } from '../../preview/period-texts';
import type { CameraFormatOption } from '../../schedules/cameras-format.service';
import type { SummaryPart } from '../frame/rule-card/rule-card.component';
import { datesText } from '../rule/rule-texts';
import { labelOf, selectedConditions, VIT_TRIGGER_OPTIONS } from './camera-options';
import {
  daysOf,
  endFieldsOf,
  isPermanentCameraRule,
  type RuleTimes,
  type TimedCameraRule,
  windowOf,
} from './camera-window';

export function getDurationStringInMinute(minutes: number | undefined): string {
  return minutes ? intervalText(minutes) : '';
}

export function getDurationStringInSecond(seconds: number | null | undefined): string {
  if (!seconds) return '';
  if (seconds < 60) return `${seconds} sec`;
  return seconds % 60 === 0 ? intervalText(seconds / 60) : secondsText(seconds);
}

export function getRepeatString({ cycleTime }: RuleTimes, isCustom: boolean): string {
  if (isCustom) return getDurationStringInMinute(cycleTime / 60);
  return cycleTime === WEEK_SECONDS ? 'Weekly' : 'Daily';
}

export function getStartString(rule: RuleTimes): string {
  return periodLabel(windowOf(rule).offset, rule.cycleTime / 60, daysOf(rule).startTime);
}

export function getEndString(rule: RuleTimes): string {
  const { day, hour, minute } = endFieldsOf(rule);
  const { offset, duration } = windowOf(rule);
  const clock = hour * 60 + minute;
  if (rule.cycleTime === WEEK_SECONDS) return `${weekdayNames(daysOf(rule).startTime)[day]} ${timeText(clock)}`;
  return rule.cycleTime === DAY_SECONDS && offset + duration > DAY_MINUTES ? nextDayLabel(clock) : timeText(clock);
}

export function getSizeString({ cameraScheduleRuleType: mode, size, pictureInterval }: DraftCameraRule): string {
  if (!mode || size == null) return '';
  if (mode === 'VIDEO') return getDurationStringInSecond(size);
  return size > 1 ? `${size} / ${getDurationStringInSecond(pictureInterval)}` : String(size);
}

const triggerValueTexts: Partial<Record<CameraScheduleRuleMainTrigger, (value: number | undefined) => string>> = {
  GPS: (skipCount) => String(skipCount ?? 0),
  TIMER: getDurationStringInMinute,
  VIT: (option) => labelOf(VIT_TRIGGER_OPTIONS, option),
  PROXIMITY_PRELIMANARY: getDurationStringInMinute,
};

export function getTriggerValueString({
  cameraScheduleRuleMainTrigger: trigger,
  mainTriggerValue,
}: DraftCameraRule): string {
  return (trigger && triggerValueTexts[trigger]?.(mainTriggerValue)) ?? '';
}

/** "proximity + 2". */
export function getTimeGpsString(rule: DraftCameraRule): string {
  const [first = '', ...others] = selectedConditions(rule);
  return others.length > 0 ? `${first} + ${others.length}` : first;
}

export function getHoverTimeGpsString(rule: DraftCameraRule): string {
  return selectedConditions(rule).map(capitalizeFirstLetter).join(', ');
}

export function cameraRuleSummary(
  rule: TimedCameraRule,
  isCustom: boolean,
  formats: readonly CameraFormatOption[],
): SummaryPart[] {
  const words = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' ');
  return [
    { icon: 'timelapse', text: isPermanentCameraRule(rule) ? 'Permanent' : datesText(daysOf(rule)) },
    { icon: 'refresh', text: getRepeatString(rule, isCustom) },
    {
      icon: 'switch_video',
      text: words(rule.cameraScheduleRuleType, getSizeString(rule), labelOf(formats, rule.cameraFormatId)),
    },
    {
      icon: 'camera',
      text: words(rule.cameraScheduleRuleMainTrigger, getTriggerValueString(rule), getTimeGpsString(rule)),
    },
  ];
}

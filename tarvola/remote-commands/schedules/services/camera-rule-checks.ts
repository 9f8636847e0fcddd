import { isPreviewableRule, readCameraTime } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { MAX_PERIOD_MINUTES } from '../../model/schedule-limits';

const isWithin = (value: number | null | undefined, least: number, most: number) =>
  value != null && value >= least && value <= most;
const isVideo = (rule: DraftCameraRule) => rule.cameraScheduleRuleType === 'VIDEO';
const isTimer = (rule: DraftCameraRule) => rule.cameraScheduleRuleMainTrigger === 'TIMER';

export function isCycleTimeValid(rule: DraftCameraRule): boolean {
  return isWithin(rule.cycleTime, 0, MAX_PERIOD_MINUTES * 60);
}

/** One capture has to end before the timer starts the next. */
export function isTimeValid(rule: DraftCameraRule): boolean {
  const size = rule.size ?? 0;
  const captureSeconds = isVideo(rule) ? size : (size - 1) * (rule.pictureInterval ?? 0);
  return !isTimer(rule) || captureSeconds <= (rule.mainTriggerValue ?? 0) * 60;
}

/** A start that can be read at all has a time of day below 24 hours. */
export function isOffsetValid(rule: DraftCameraRule): boolean {
  return readCameraTime(rule.startTime).isValid;
}

export function isPhotoIntervalValid(rule: DraftCameraRule): boolean {
  return isVideo(rule) || rule.size === 1 || isWithin(rule.pictureInterval, 15, 255);
}

export function isVideoLengthValid(rule: DraftCameraRule): boolean {
  return !isVideo(rule) || isWithin(rule.size, 1, 65_635);
}

export function isTimeIntervalValid(rule: DraftCameraRule): boolean {
  return !isTimer(rule) || isWithin(rule.mainTriggerValue, 1, 65_535);
}

/** Equal times pass. */
export function isEndDateAfterStartDate(start: string | undefined, end: string | undefined): boolean {
  return readCameraTime(end).toMillis() >= readCameraTime(start).toMillis();
}

const checks: [passes: (rule: DraftCameraRule) => boolean, message: (position: number) => string][] = [
  [isCycleTimeValid, (position) => `Repeat interval could be between 0 min to 65535 min for rule ${position}`],
  [isTimeValid, (position) => `Video length should not be greater than time interval for rule ${position}!`],
  [isOffsetValid, (position) => `Start time should not be greater than 24 hours for rule ${position}!`],
  [isPhotoIntervalValid, (position) => `Photo interval should be between 15 to 255 seconds for rule ${position}`],
  [isVideoLengthValid, (position) => `Video length should be between 1 to 65635 seconds for rule ${position}`],
  [isTimeIntervalValid, (position) => `Time interval should be between 1 to 65535 minutes for rule ${position}`],
  [
    (rule) => isEndDateAfterStartDate(rule.startTime, rule.endTime),
    (position) => `End date should be after start date for rule ${position}`,
  ],
];

/** Rules that are still being set up are not judged. */
export function cameraScheduleErrors(rules: readonly DraftCameraRule[]): string[] {
  return rules.flatMap((rule, index) =>
    isPreviewableRule(rule) && rule.cameraScheduleRuleType
      ? checks.filter(([passes]) => !passes(rule)).map(([, message]) => message(index + 1))
      : [],
  );
}

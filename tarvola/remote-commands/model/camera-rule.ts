import type { DateTime } from 'luxon';
import type { CameraScheduleRuleMainTrigger } from '#common/records/enumerations/schedule';
import { CAMERA_RULE_CONDITIONS } from '#common/records/schedules/schedule';
import { toDateTime } from '#web/shared/dates/date-time';
import type { DraftCameraRule } from './rule-map';
import { wallClockNow } from './schedule-frame';

export const DAY_SECONDS = 86_400;
export const WEEK_SECONDS = 7 * DAY_SECONDS;

const triggerLabels: Partial<Record<CameraScheduleRuleMainTrigger, string>> = {
  PROXIMITY_PRELIMANARY: 'Proximity',
  HIGH_ACTIVITY: 'High Activity',
};

export function getTriggerLabel(trigger: CameraScheduleRuleMainTrigger | null | undefined): string {
  return trigger ? (triggerLabels[trigger] ?? trigger) : 'Unknown';
}

export function isNonTimerTrigger({ cameraScheduleRuleMainTrigger: trigger }: DraftCameraRule): boolean {
  return !!trigger && trigger !== 'TIMER';
}

export function isPreviewableRule(rule: DraftCameraRule): boolean {
  return !!rule.onTime && !!rule.cycleTime;
}

/** A camera rule's time in UTC; invalid when it is missing or unreadable. */
export function readCameraTime(text: string | null | undefined): DateTime {
  return toDateTime(text ?? '', 'utc');
}

export function writeCameraTime(time: DateTime): string {
  return `${time.toJSDate().toISOString().slice(0, 19)}Z`;
}

/** From the user's today until the end of the same day 25 years on. */
export function permanentCameraTimes(): { startTime: string; endTime: string } {
  const today = wallClockNow().startOf('day');
  return { startTime: writeCameraTime(today), endTime: writeCameraTime(today.plus({ years: 25 }).endOf('day')) };
}

/** It stays incomplete until it has a capture mode, a size and a format. */
export function newCameraRule(): DraftCameraRule {
  return {
    ...permanentCameraTimes(),
    cycleTime: DAY_SECONDS,
    onTime: DAY_SECONDS,
    cameraScheduleRuleMainTrigger: 'TIMER',
    mainTriggerValue: 120,
    ...Object.fromEntries(CAMERA_RULE_CONDITIONS.map((condition) => [condition, false])),
  };
}

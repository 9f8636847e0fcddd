import type { CameraScheduleRuleMainTrigger, CameraScheduleRuleType, ScheduleType } from '../enumerations/schedule';

export interface ScheduleDto {
  scheduleType: ScheduleType;
  /** False for the factory schedule. */
  userDefined?: boolean;
  /** Every type but "CAMERA". Sending an empty list removes the schedule from the device. */
  rules?: ScheduleRuleDto[];
  cameraScheduleRules?: CameraScheduleRuleDto[];
}

/** Repeats its sequences every period, from its first day to its last. */
export interface ScheduleRuleDto {
  /** "YYYY-MM-DD"; devices and the cloud may send a whole UTC time stamp. */
  startTime: string;
  /** The last day, in the same forms. */
  endTime: string;
  /** Minutes. */
  periodLength: number;
  /** Positions left out after each recorded one; absent or null for the device's default. */
  skipCount?: number | null;
  sequences: ScheduleSequenceDto[];
}

/** One active window in each period of a rule. */
export interface ScheduleSequenceDto {
  /** Minutes from the start of the period. */
  offset: number;
  /** Minutes. */
  duration: number;
  /** Seconds between two fixes; absent or null for the beacon. */
  fixRate?: number | null;
}

/** With one of these set, a camera rule applies only while the collar is in that state. */
export const CAMERA_RULE_CONDITIONS = [
  'ruleOnlyValidOnProximityState',
  'ruleOnlyValidOnNoProximityState',
  'ruleOnlyValidInsideVirtualFence',
  'ruleOnlyValidOutsideVirtualFence',
  'ruleOnlyValidVitNotExpelledState',
  'ruleOnlyValidVitExpelledState',
  'ruleOnlyValidVitContactState',
  'ruleOnlyValidVitNoContactState',
] as const;
export type CameraRuleCondition = (typeof CAMERA_RULE_CONDITIONS)[number];

/** Opens a window once in each cycle; inside it the main trigger starts captures. */
export interface CameraScheduleRuleDto extends Partial<Record<CameraRuleCondition, boolean>> {
  cameraScheduleRuleType: CameraScheduleRuleType;
  cameraScheduleRuleMainTrigger: CameraScheduleRuleMainTrigger;
  mainTriggerValue?: number;
  /** UTC, in whole seconds: "2022-09-07T00:09:00Z". */
  startTime: string;
  endTime: string;
  /** Seconds. */
  cycleTime: number;
  /** Seconds. */
  onTime: number;
  /** Seconds of video, or photos in one capture. */
  size: number;
  /** Seconds between the photos of one capture. */
  pictureInterval?: number | null;
  cameraFormatId?: number;
  /** 1 standard, 2 high; absent for photos. */
  videoRecordMode?: number;
  irLightEnabled?: boolean;
}

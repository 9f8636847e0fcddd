import type { CameraScheduleRuleMainTrigger } from '../enumerations/schedule';

// What a collar's firmware accepts in a schedule. The editors, the shell and the cloud refuse the rest.

/** Both ends belong to it. */
export type Bounds = readonly [least: number, most: number];

export const MAX_PERIOD_MINUTES = 65_535;
/** From one minute to 31 days. */
export const FIX_RATE_SECONDS: Bounds = [60, 2_678_400];
export const MAX_SKIP_COUNT = 95;

export const PHOTO_COUNT: Bounds = [1, 100];
export const MAX_PHOTO_INTERVAL_SECONDS = 180;
export const VIDEO_SECONDS: Bounds = [5, 3600];
/** What the cloud takes in a command, and leaves to the camera. */
export const COMMANDED_VIDEO_SECONDS: Bounds = [1, 65_635];

/** What `mainTriggerValue` may be under each trigger but HIGH_ACTIVITY, which has none. */
export const TRIGGER_VALUES: ReadonlyMap<CameraScheduleRuleMainTrigger, Bounds> = new Map([
  ['GPS', [0, 15]],
  ['PROXIMITY_PRELIMANARY', [0, 65_535]],
  ['TIMER', [1, 65_535]],
  ['VIT', [1, 3]],
]);

export function isWithin(value: number | null | undefined, [least, most]: Bounds): boolean {
  return value != null && value >= least && value <= most;
}

import { MAX_SKIP_COUNT } from '#common/records/schedules/schedule-bounds';
import type { RuleScheduleType } from './schedule-types';

export interface ScheduleConfig {
  readonly hasSkipCount: boolean;
  readonly maxSkipCount: number;
  readonly hasFixRate: boolean;
  /** The sequences' `fixRate` holds the time between two contacts. */
  readonly hasCommunicationInterval: boolean;
  /** A schedule without rules can be sent. */
  readonly hasEmptySchedule: boolean;
  /** The schedule may not be empty. Hosts set it before they load the schedules: a change recomputes nothing. */
  isMandatory: boolean;
}

export const DEFAULT_SCHEDULE_CONFIG: Readonly<ScheduleConfig> = {
  hasSkipCount: true,
  maxSkipCount: MAX_SKIP_COUNT,
  hasFixRate: true,
  hasCommunicationInterval: false,
  hasEmptySchedule: false,
  isMandatory: false,
};

const differences: Record<RuleScheduleType, Partial<ScheduleConfig>> = {
  GPS: {},
  PROXIMITY: { hasEmptySchedule: true },
  EXTERNAL_SENSOR_RECEIVER: {},
  VIRTUAL_FENCE: { hasEmptySchedule: true },
  DUVRIN_GPS: { maxSkipCount: 255 },
  COMMUNICATION: { hasSkipCount: false, hasFixRate: false, hasCommunicationInterval: true, hasEmptySchedule: true },
  VHF: { hasSkipCount: false, hasFixRate: false },
};

export function scheduleConfigOf(type: RuleScheduleType): ScheduleConfig {
  return { ...DEFAULT_SCHEDULE_CONFIG, ...differences[type] };
}

export type RateSettings = Pick<ScheduleConfig, 'hasFixRate' | 'hasCommunicationInterval'>;

/** Whether the type's sequences carry a `fixRate`. */
export function hasRate(config: RateSettings): boolean {
  return config.hasFixRate || config.hasCommunicationInterval;
}

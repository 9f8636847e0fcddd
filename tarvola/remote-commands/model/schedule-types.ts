import type { ScheduleType } from '#common/records/enumerations/schedule';
import { ScheduleHelper } from '#web/shared/schedules/schedule-helper';

/** The types that have a schedule service of rules and sequences. */
export type RuleScheduleType = Exclude<ScheduleType, 'CAMERA' | 'HIGH_ACTIVITY_GPS'>;

/** Wherever schedules are listed by type, "VIRTUAL_FENCE_MAP" stands for the fence map beside them. */
export type ScheduleKey = ScheduleType | 'VIRTUAL_FENCE_MAP';

/** Outside a device the schedules of these types are interchangeable. */
export const GPS_LIKE_SCHEDULE_TYPES: readonly ScheduleType[] = [
  'GPS',
  'PROXIMITY',
  'EXTERNAL_SENSOR_RECEIVER',
  'VIRTUAL_FENCE',
  'HIGH_ACTIVITY_GPS',
];

/** The type under which templates and files keep a schedule. */
export function storedScheduleType(type: ScheduleType): ScheduleType {
  return GPS_LIKE_SCHEDULE_TYPES.includes(type) ? 'GPS' : type;
}

export function isRuleScheduleType(type: ScheduleType): type is RuleScheduleType {
  return ScheduleHelper.services().includes(type);
}

export function scheduleTypeLabel(type: ScheduleType): string {
  return ScheduleHelper.toLowerCase(type) ?? type;
}

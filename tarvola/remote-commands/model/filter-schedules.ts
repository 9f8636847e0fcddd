import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';

/** One schedule for each type, in order of first appearance: the user's wins over the factory's. */
export function filterSchedules(schedules: readonly ScheduleDto[]): ScheduleDto[] {
  const byType = new Map<ScheduleType, ScheduleDto>();
  for (const schedule of schedules) {
    const earlier = byType.get(schedule.scheduleType);
    if (!earlier || (schedule.userDefined && !earlier.userDefined)) byType.set(schedule.scheduleType, schedule);
  }
  return [...byType.values()];
}

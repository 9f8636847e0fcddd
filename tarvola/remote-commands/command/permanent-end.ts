/*
 * Chooses the date that stands for a permanent end by how a collar communicates, and moves the
 * permanent rules of a schedule to such a date.
 */
import type { CollarDto } from '#common/records/items/device';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { PERMANENT_END_DATE } from '../model/schedule-limits';

const GSM_PERMANENT_END_DATE = '2038-01-01';

export function permanentEndDate(isGsm: boolean | undefined): string {
  return isGsm ? GSM_PERMANENT_END_DATE : PERMANENT_END_DATE;
}

export function isGsm(collar: Pick<CollarDto, 'comType'> | undefined): boolean {
  return collar?.comType === 'GSM';
}

/** The schedule with its permanent rules ending on this date. Camera rules have no permanent end. */
export function withPermanentEnd(schedule: ScheduleDto, endTime: string): ScheduleDto {
  if (!schedule.rules) return schedule;
  const rules = schedule.rules.map((rule) => {
    // Either permanent date is recognised, so a schedule can be converted in both directions.
    // "2038-01-01T00:00:00" is cut to "2038-01-01" and matches; a rule without an end time stays
    // as it is.
    const day = rule.endTime?.slice(0, 10);
    return day === PERMANENT_END_DATE || day === GSM_PERMANENT_END_DATE ? { ...rule, endTime } : rule;
  });
  // A new object, so the schedule passed in keeps its dates and can be converted again for the
  // next collar.
  return { ...schedule, rules };
}

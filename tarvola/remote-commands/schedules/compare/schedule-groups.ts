import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';

export const MISSING_VALUE = '—';

export interface ComparedDevice {
  id: number | string;
  label: string;
  schedules?: readonly ScheduleDto[] | null;
}

export interface DiffRow {
  label: string;
  /** One display text for each device. */
  values: string[];
  hasDiff: boolean;
}

export interface SequenceGroup {
  label: string;
  fields: DiffRow[];
}

export interface RuleGroup extends SequenceGroup {
  sequences: SequenceGroup[];
}

export interface ScheduleTypeGroup {
  scheduleType: ScheduleType;
  label: string;
  rules: RuleGroup[];
}

/** What each device has at each position of its list, up to the longest list. */
export function byPosition<Entry>(lists: readonly (readonly Entry[] | undefined)[]): (Entry | undefined)[][] {
  const length = Math.max(0, ...lists.map((list) => list?.length ?? 0));
  return Array.from({ length }, (_, position) => lists.map((list) => list?.[position]));
}

import { toDateTime } from '#web/shared/dates/date-time';

/** "YYYY-MM-DD". As text, a day stays the same day through storage and in every zone. */
export type CalendarDay = string;
export type SpanSide = 'from' | 'to';

/** The day that the zone's clock showed at that time; a bare day is given back as it is. */
export function calendarDayOf(time: string | undefined, zone: string): CalendarDay | null {
  return time ? toDateTime(time, zone).toISODate() : null;
}

/** The day's first or last millisecond in the zone, as UTC text; empty without a day. */
export function dayBound(day: CalendarDay | null, side: SpanSide, zone: string): string {
  if (!day) return '';
  const start = toDateTime(day, zone);
  return (side === 'from' ? start : start.endOf('day')).toUTC().toISO() ?? '';
}

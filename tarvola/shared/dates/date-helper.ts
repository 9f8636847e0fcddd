import type { DateTime } from 'luxon';
import { asUtcDate, toDateTime } from './date-time';

/** The dates are ISO texts in UTC, all of one form, so that comparing the texts orders them by time. */
export interface DatedDeployment {
  startDate: string;
  endDate?: string | null;
}

type Deployments = readonly DatedDeployment[];
type Text = string | null | undefined;
type PickedDate = Date | DateTime | null | undefined;

interface DateRange {
  start: string;
  end?: Text;
}

/** Deployment date tests, and conversions between date pickers, ISO day bounds and time zones. */
export class DateHelper {
  static isDateInDeployments(date: string, deployments: Deployments): boolean {
    return DateHelper.hasOverlap({ start: date, end: date }, deployments);
  }

  static isDateOutsideOfDeployments(date: string, deployments: Deployments): boolean {
    return !DateHelper.isDateInDeployments(date, deployments);
  }

  static deploymentsFirstStartDate(deployments: Deployments): string | undefined {
    return sortedStartDates(deployments).at(0);
  }

  static deploymentsLastStartDate(deployments: Deployments): string | undefined {
    return sortedStartDates(deployments).at(-1);
  }

  /** Both ranges are closed; a missing end is unbounded. */
  static hasOverlap({ start, end }: DateRange, deployments: Deployments): boolean {
    return deployments.some(({ startDate, endDate }) => (!endDate || start <= endDate) && (!end || end >= startDate));
  }

  static hasNoOverlap(range: DateRange, deployments: Deployments): boolean {
    return !DateHelper.hasOverlap(range, deployments);
  }

  static isValidStartDate(start: Text, end: Text, deployments: Deployments): boolean {
    if (!start) return false;
    if (!end) return DateHelper.isDateOutsideOfDeployments(start, deployments);
    return start < end && DateHelper.hasNoOverlap({ start, end }, deployments);
  }

  static isValidEndDate(end: string, start: Text, deployments: Deployments): boolean {
    if (!start) return DateHelper.isDateOutsideOfDeployments(end, deployments);
    return start < end && DateHelper.hasNoOverlap({ start, end }, deployments);
  }

  /** What the picker shows, written as if it were UTC. */
  static datePickerDateToIso(date: Date | DateTime): string {
    return isoText(asUtcDate(date));
  }

  static datePickerDateToIsoDayStart(date: PickedDate): string | undefined {
    return date ? DateHelper.toDayStart(DateHelper.datePickerDateToIso(date)) : undefined;
  }

  static datePickerDateToIsoDayEnd(date: PickedDate): string | undefined {
    return date ? DateHelper.toDayEnd(DateHelper.datePickerDateToIso(date)) : undefined;
  }

  static timezoneDatePickerDateToIsoDayStart(date: PickedDate, zone = 'UTC'): string | undefined {
    const dayStart = DateHelper.datePickerDateToIsoDayStart(date);
    return dayStart && DateHelper.fromTimezone(dayStart, zone);
  }

  static timezoneDatePickerDateToIsoDayEnd(date: PickedDate, zone = 'UTC'): string | undefined {
    const dayEnd = DateHelper.datePickerDateToIsoDayEnd(date);
    return dayEnd && DateHelper.fromTimezone(dayEnd, zone);
  }

  static readonly datePickerValueToIsoDayStart = DateHelper.datePickerDateToIsoDayStart;
  static readonly datePickerValueToIsoDayEnd = DateHelper.datePickerDateToIsoDayEnd;
  static readonly timezoneDatePickerValueToIsoDayStart = DateHelper.timezoneDatePickerDateToIsoDayStart;
  static readonly timezoneDatePickerValueToIsoDayEnd = DateHelper.timezoneDatePickerDateToIsoDayEnd;

  /** The date whose local wall clock shows the text's UTC date and time. */
  static isoToDatePickerDate(iso: Text): Date | null {
    return DateHelper.isoToTimezoneDatePickerDate(iso);
  }

  /** The date whose local wall clock shows what the zone's clock showed at that instant. */
  static isoToTimezoneDatePickerDate(iso: Text, zone = 'UTC'): Date | null {
    return iso ? toDateTime(iso, 'utc').setZone(zone).setZone('default', { keepLocalTime: true }).toJSDate() : null;
  }

  /** What the zone's clock shows at that instant, written as if it were UTC. */
  static toTimezone(iso: string, zone: string): string {
    return isoText(asUtcDate(toDateTime(iso, 'utc').setZone(zone)));
  }

  static toTimezoneDate(date: Date, zone: string): Date {
    return new Date(DateHelper.toTimezone(date.toISOString(), zone));
  }

  /** The instant at which the zone's clock shows the text's UTC date and time. */
  static fromTimezone(iso: string, zone = 'UTC'): string {
    return isoText(toDateTime(iso, 'utc').setZone(zone, { keepLocalTime: true }));
  }

  static toDayStart(iso: string): string {
    return `${iso.slice(0, 10)}T00:00:00.000Z`;
  }

  static toDayEnd(iso: Text): string | undefined {
    return iso ? `${iso.slice(0, 10)}T23:59:59.999Z` : undefined;
  }
}

function sortedStartDates(deployments: Deployments): string[] {
  return deployments.map((deployment) => deployment.startDate).sort();
}

function isoText(time: DateTime): string {
  return time.toJSDate().toISOString();
}

import { DateTime, FixedOffsetZone, IANAZone } from 'luxon';
import { type DateInput, toDateTime } from './date-time';

export interface Timezone {
  name: string;
  /** Minutes east of UTC. */
  offset: number;
}

export interface TimezonePreferences {
  timezone?: string | null;
  timezoneType?: string | null;
}

let supportedTimezones: readonly Timezone[] | undefined;
const currentOffsets = new Map<string, number>();

export function isTimezone(name: string): boolean {
  return IANAZone.create(name).isValid;
}

/** A zone's offset as it was when the page first asked; 0 for a name that is no zone. */
function currentOffset(name: string): number {
  let offset = currentOffsets.get(name);
  if (offset === undefined) {
    const zone = IANAZone.create(name);
    offset = zone.isValid ? zone.offset(Date.now()) : 0;
    currentOffsets.set(name, offset);
  }
  return offset;
}

/** Every zone that the platform knows, with its current offset. Built once, since there are several hundred. */
export function getSupportedTimezones(): readonly Timezone[] {
  return (supportedTimezones ??= Intl.supportedValuesOf('timeZone').map((name) => ({
    name,
    offset: currentOffset(name),
  })));
}

/** The same instant at the zone's current offset, whatever daylight-saving rule held on that date. */
export function withTimezoneOffset(date: DateInput, zoneName: string | null | undefined): DateTime {
  return toDateTime(date).setZone(FixedOffsetZone.instance(zoneName ? currentOffset(zoneName) : 0));
}

let browserZoneName: string | undefined;

export function browserTimezone(): string {
  return (browserZoneName ??= Intl.DateTimeFormat().resolvedOptions().timeZone);
}

/** The zone in which a user wants to see local times. A stored name that is no zone counts as UTC. */
export function preferredTimezone(preferences: TimezonePreferences | null | undefined): string {
  const { timezone, timezoneType } = preferences ?? {};
  if (timezoneType !== 'custom' || !timezone) return browserTimezone();
  return isTimezone(timezone) ? timezone : 'UTC';
}

/** For example "2021-05-06 09:08:09+02:00". */
export function localTimeText(date: DateInput, zoneName: string): string {
  const time = withTimezoneOffset(date, zoneName);
  return time.isValid ? time.toFormat('yyyy-MM-dd HH:mm:ssZZ') : '';
}

import { DateTime } from 'luxon';

/** A date, a date picker's value, milliseconds since 1970, or an ISO 8601 text (with a T or a blank). */
export type DateInput = Date | DateTime | string | number;

/** Reads a value in a zone; a text without an offset is taken as that zone's wall-clock time. */
export function toDateTime(value: DateInput, zone = 'default'): DateTime {
  // A fixed locale keeps digits and month names the same on every machine.
  const options = { zone, locale: 'en-US' };
  if (typeof value === 'string') return DateTime.fromISO(value.replace(' ', 'T'), options);
  return DateTime.fromMillis(value.valueOf(), options);
}

/**
 * The value in UTC mode. Unless `keepInstant` is set, its local wall-clock reading is kept and the instant moves:
 * a local midnight becomes midnight UTC of the same day.
 */
export function asUtcDate(value?: DateInput | null, keepInstant = false): DateTime {
  const time = DateTime.isDateTime(value) ? value : toDateTime(value ?? Date.now());
  return time.toUTC(0, { keepLocalTime: !keepInstant });
}

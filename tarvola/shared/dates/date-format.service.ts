import { Injectable } from '@angular/core';
import { DateTime } from 'luxon';
import { type DateInput, toDateTime } from './date-time';

type Value = DateInput | null | undefined;

/** The application's fixed date formats. */
@Injectable({ providedIn: 'root' })
export class DateFormatService {
  readonly DATE_FORMAT = 'YYYY-MM-DD';
  readonly DATE_TIME_FORMAT = 'YYYY-MM-DD HH:mm:ss';
  readonly DATE_TIME_MINUTES_FORMAT = 'YYYY-MM-DD HH:mm';
  readonly MONTH_FORMAT = 'YYYY-MM';

  formatDate(value: Value, utc = false): string {
    return this.format(value, this.DATE_FORMAT, utc);
  }

  formatDateTime(value: Value, utc = false): string {
    return this.format(value, this.DATE_TIME_FORMAT, utc);
  }

  formatDateTimeMinutes(value: Value, utc = false): string {
    return this.format(value, this.DATE_TIME_MINUTES_FORMAT, utc);
  }

  formatMonth(value: Value, utc = false): string {
    return this.format(value, this.MONTH_FORMAT, utc);
  }

  /** The empty text for a value that is missing or no date. */
  format(value: Value, pattern: string, utc = false): string {
    if (value == null) return '';
    const time = toDateTime(value, zoneFor(utc));
    return time.isValid ? time.toFormat(luxonPattern(pattern)) : '';
  }

  /** Midnight of a day written exactly in `DATE_FORMAT`. */
  parseDate(text: string | null | undefined, utc = true): Date | undefined {
    const time = DateTime.fromFormat(text ?? '', luxonPattern(this.DATE_FORMAT), { zone: zoneFor(utc) });
    return time.isValid ? time.toJSDate() : undefined;
  }
}

function zoneFor(utc: boolean): string {
  return utc ? 'utc' : 'default';
}

/** The patterns are also shown to users as hints, so they keep the familiar capitals. */
function luxonPattern(pattern: string): string {
  return pattern.replace(/Y+|D+/g, (token) => token.toLowerCase());
}

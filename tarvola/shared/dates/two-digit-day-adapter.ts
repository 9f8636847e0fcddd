import { Injectable } from '@angular/core';
import { LuxonDateAdapter } from '@angular/material-luxon-adapter';
import type { DateTime } from 'luxon';

/** Dates are read only in the form in which they are shown. */
@Injectable()
export class TwoDigitDayAdapter extends LuxonDateAdapter {
  /** Calendars write a day as its field and its spoken name do ("05"), so that what is seen is part of that name. */
  override getDateNames(): string[] {
    return super.getDateNames().map((name) => name.padStart(2, '0'));
  }

  /** The base class would take "12" for an hour of today, and "2024" for the first of January. */
  override parse(value: unknown, parseFormat: string | string[]): DateTime | null {
    const date = super.parse(value, parseFormat);
    if (typeof value !== 'string' || !date || !this.isValid(date)) return date;
    return [parseFormat].flat().some((format) => this.format(date, format) === value) ? date : this.invalid();
  }
}

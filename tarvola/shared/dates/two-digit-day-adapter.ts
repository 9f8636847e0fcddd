import { Injectable } from '@angular/core';
import { LuxonDateAdapter } from '@angular/material-luxon-adapter';

/** Calendars write a day as its field and its spoken name do ("05"), so that what is seen is part of that name. */
@Injectable()
export class TwoDigitDayAdapter extends LuxonDateAdapter {
  override getDateNames(): string[] {
    return super.getDateNames().map((name) => name.padStart(2, '0'));
  }
}

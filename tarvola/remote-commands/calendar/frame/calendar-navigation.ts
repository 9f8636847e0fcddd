import { signal } from '@angular/core';
import { DateTime } from 'luxon';

export type CalendarView = 'year' | 'month' | 'day';

/** Which view a calendar shows, and for which date. The date is in UTC, like everything that the views count. */
export class CalendarNavigation {
  readonly view = signal<CalendarView>('year');
  readonly selectedDate = signal<DateTime>(DateTime.utc({ locale: 'en-US' }));

  show(view: CalendarView, date = this.selectedDate()): void {
    this.view.set(view);
    this.selectedDate.set(date);
  }
}

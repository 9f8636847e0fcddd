import { Directive, inject } from '@angular/core';
import { MatDatepicker, MatDateRangePicker } from '@angular/material/datepicker';
import { CalendarHeaderComponent } from './calendar-header.component';

/** Gives our header to every calendar of the component that imports it. */
@Directive({ selector: 'mat-datepicker, mat-date-range-picker' })
export class CalendarHeaderDirective {
  constructor() {
    const picker = inject(MatDatepicker, { self: true, optional: true }) ?? inject(MatDateRangePicker, { self: true });
    picker.calendarHeaderComponent = CalendarHeaderComponent;
  }
}

/*
 * Holds what the calendar's views have in common: the kind of schedule, whether the preview is
 * open, and one navigation object with the current view and date. Views report a wanted change
 * through their outputs, and the navigation is where it can be recorded.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import type { RuleScheduleType } from '../model/schedule-types';
import { CalendarDayViewBeaconComponent } from './calendar-day-view-beacon/calendar-day-view-beacon.component';
import { CalendarDayViewComponent } from './calendar-day-view/calendar-day-view.component';
import { CalendarMonthViewComponent } from './calendar-month-view/calendar-month-view.component';
import { CalendarYearViewComponent } from './calendar-year-view/calendar-year-view.component';
import { CalendarCardComponent } from './frame/calendar-card/calendar-card.component';
import { CalendarNavigation } from './frame/calendar-navigation';

/** Previews by year, month and day what a device will do under the schedule that is being edited. */
@Component({
  selector: 'rc-calendar',
  imports: [
    CalendarCardComponent,
    CalendarDayViewBeaconComponent,
    CalendarDayViewComponent,
    CalendarMonthViewComponent,
    CalendarYearViewComponent,
  ],
  templateUrl: './calendar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarComponent {
  readonly scheduleType = input.required<RuleScheduleType>();
  readonly showPreview = model(false);

  /**
   * Belongs to this instance, so two calendars do not share a date. It starts with the year view
   * at the present UTC time. The field is no signal itself, because the view and date inside it
   * are.
   */
  protected readonly navigation = new CalendarNavigation();
}

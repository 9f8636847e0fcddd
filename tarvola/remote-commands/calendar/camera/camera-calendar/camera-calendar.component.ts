/*
 * Feeds the camera rules that are being edited into the calendar's grids and day view. The rules
 * come from the schedule service, the current view and date from a navigation object of its own,
 * and the figures from one shared function that is called for a month or for a day.
 */
import { ChangeDetectionStrategy, Component, inject, model } from '@angular/core';
import { CameraScheduleService } from '../../../schedules/services/camera-schedule.service';
import { CalendarCardComponent } from '../../frame/calendar-card/calendar-card.component';
import { CalendarMonthGridComponent } from '../../frame/calendar-month-grid/calendar-month-grid.component';
import { CalendarNavigation } from '../../frame/calendar-navigation';
import { CalendarYearGridComponent } from '../../frame/calendar-year-grid/calendar-year-grid.component';
import type { Summarize } from '../../frame/period-summary';
import { CameraCalendarDayViewComponent } from '../camera-calendar-day-view/camera-calendar-day-view.component';
import { captureStatistics } from '../capture-statistics';

/** Previews by year, month and day what the camera will record under the schedule that is being edited. */
@Component({
  selector: 'rc-camera-calendar',
  imports: [
    CalendarCardComponent,
    CalendarMonthGridComponent,
    CalendarYearGridComponent,
    CameraCalendarDayViewComponent,
  ],
  templateUrl: './camera-calendar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraCalendarComponent {
  readonly showPreview = model(false);

  /**
   * The service's signal itself, not its present content. The two functions below read it at each
   * call, so a grid that calls them while computing follows later edits.
   */
  protected readonly rules = inject(CameraScheduleService).ruleList;
  protected readonly navigation = new CalendarNavigation();
  /**
   * For a cell of the year grid; the next one is for a cell of the month grid.
   */
  protected readonly summarizeMonth: Summarize = (date) => captureStatistics(this.rules(), date, 'month');
  protected readonly summarizeDay: Summarize = (date) => captureStatistics(this.rules(), date, 'day');
}

/*
 * Sums up a month of a rule-based schedule as one count, in the form that the year grid takes.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import type { DateTime } from 'luxon';
import { CalendarYearGridComponent } from '../frame/calendar-year-grid/calendar-year-grid.component';
import type { Summarize } from '../frame/period-summary';
import { ScheduleCalendarView } from '../schedule-calendar-view';

@Component({
  selector: 'rc-calendar-year-view',
  imports: [CalendarYearGridComponent],
  templateUrl: './calendar-year-view.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarYearViewComponent extends ScheduleCalendarView {
  readonly monthChange = output<DateTime>();
  readonly yearChange = output<DateTime>();

  protected readonly summarize: Summarize = (date) => {
    const rules = this.service().ruleList();
    // Each rule is counted by itself, so an instant that two rules share counts twice here, though
    // the day view shows it once. Without rules the sum is 0.
    const count = rules.reduce(
      (sum, rule) => sum + this.calculation.numberOfSchedulesInMonth(rule, date, this.config()),
      0,
    );
    return { count, tooltip: this.config().hasFixRate ? `${count} Fixes` : undefined };
  };
}

/*
 * Collects the active windows of the selected day for a rule-based schedule. Rules, configuration
 * and calculation come from the base class, and a change of day or the way back is just reported
 * to the owner.
 */
import { ChangeDetectionStrategy, Component, computed, output } from '@angular/core';
import type { DateTime } from 'luxon';
import { CalendarTimespanComponent } from '../calendar-timespan/calendar-timespan.component';
import { CalendarHeaderComponent } from '../frame/calendar-header/calendar-header.component';
import { ScheduleCalendarView } from '../schedule-calendar-view';

@Component({
  selector: 'rc-calendar-day-view-beacon',
  imports: [CalendarHeaderComponent, CalendarTimespanComponent],
  host: { class: 'stack' },
  templateUrl: './calendar-day-view-beacon.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarDayViewBeaconComponent extends ScheduleCalendarView {
  readonly dayChange = output<DateTime>();
  readonly back = output();

  /**
   * Windows follow the order of the rules and are not merged, so two overlapping rules give two
   * entries.
   */
  protected readonly timespans = computed(() =>
    this.service()
      .ruleList()
      .flatMap((rule) => this.calculation.timespanInDay(rule, this.selectedDate().toMillis(), this.config())),
  );
}

/*
 * Describes the days of a month for a rule-based schedule: a legend and a function that sums up
 * one day. The function gets a day's fixes from the base class and returns their count, together
 * with dots if the configuration has a rate. Clicks are passed on as outputs, so the owner keeps
 * the date.
 */
import { ChangeDetectionStrategy, Component, computed, output } from '@angular/core';
import type { DateTime } from 'luxon';
import { hasRate } from '../../model/schedule-config';
import { getRange, msToMin } from '../../model/schedule-frame';
import { timeText, weekdayNames } from '../../preview/period-texts';
import type { LegendItem } from '../../preview/schedule-legend/schedule-legend.component';
import { toneOfFix } from '../../preview/tones';
import { CalendarMonthGridComponent } from '../frame/calendar-month-grid/calendar-month-grid.component';
import type { Summarize } from '../frame/period-summary';
import { ScheduleCalendarView } from '../schedule-calendar-view';

@Component({
  selector: 'rc-calendar-month-view',
  imports: [CalendarMonthGridComponent],
  templateUrl: './calendar-month-view.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarMonthViewComponent extends ScheduleCalendarView {
  readonly monthChange = output<DateTime>();
  readonly dayChange = output<DateTime>();
  readonly back = output();

  protected readonly legend = computed((): (LegendItem | false)[] => [
    hasRate(this.config()) && { label: 'Transmission', tone: 'transmission' },
    this.config().hasFixRate && { label: 'Fix', tone: 'fix' },
    this.config().hasSkipCount && { label: 'Skip', tone: 'skip' },
  ]);

  /**
   * An arrow function, so that it keeps its component when it is handed over as a value.
   */
  protected readonly summarize: Summarize = (date) => {
    const fixes = this.fixesInDay(date);
    // Leaving out the dots makes the month grid shade the day by its count.
    if (!hasRate(this.config())) return { count: fixes.length };

    // The date may be any instant of the day, so minutes must be measured from the day's start.
    const midnight = getRange(date, 'day').start;
    const [weekday] = weekdayNames(new Date(date).toISOString());
    const dots = fixes.map((fix) => {
      const minutes = msToMin(fix.millis - midnight);
      return { minutes, tone: toneOfFix(fix), tooltip: this.tooltipOf(fix, `${weekday} ${timeText(minutes)}`) };
    });
    return { count: fixes.length, dots };
  };
}

/*
 * Holds the figures and the legend with which one window is drawn on a bar. It calculates nothing:
 * offset and duration arrive ready-made, and are zero if the caller leaves them out.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { PeriodBarComponent } from '../../preview/period-bar/period-bar.component';
import type { StartDate } from '../../preview/period-texts';
import { type LegendItem, ScheduleLegendComponent } from '../../preview/schedule-legend/schedule-legend.component';

/** One active window of a day, in minutes. Its colour is the tone "beacon". */
@Component({
  selector: 'rc-calendar-timespan',
  imports: [PeriodBarComponent, ScheduleLegendComponent],
  host: { class: 'stack' },
  templateUrl: './calendar-timespan.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarTimespanComponent {
  readonly offset = input(0);
  readonly duration = input(0);
  /**
   * Stays undefined unless the caller sets it, in contrast to offset and duration.
   */
  readonly periodLength = input<number>();
  readonly startDate = input<StartDate>();
  readonly showLegend = input(false);

  protected readonly legend: LegendItem[] = [
    { label: 'Active', tone: 'beacon' },
    { label: 'Offset', tone: 'inactive' },
  ];
}

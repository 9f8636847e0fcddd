/*
 * Lays out a year as twelve shaded months. The supplied function is called for 36 months, those of
 * the selected year and of both neighbours, but the neighbours serve just to find the maximum. A
 * schedule that ends or begins near the turn of a year is thus shaded on a scale that looks beyond
 * the year shown.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DateTime } from 'luxon';
import { ScheduleLegendComponent } from '../../../preview/schedule-legend/schedule-legend.component';
import { CalendarHeaderComponent } from '../calendar-header/calendar-header.component';
import { fillLegend, fillLevel, type Summarize } from '../period-summary';

/** A year's header, months and legend. Months are shaded against the busiest daily average of three years. */
@Component({
  selector: 'rc-calendar-year-grid',
  imports: [CalendarHeaderComponent, MatTooltipModule, ScheduleLegendComponent],
  host: { class: 'stack' },
  templateUrl: './calendar-year-grid.component.html',
  styleUrl: './calendar-year-grid.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarYearGridComponent {
  readonly selectedDate = input.required<DateTime>();
  readonly summarize = input.required<Summarize>();

  readonly monthChange = output<DateTime>();
  readonly yearChange = output<DateTime>();

  protected readonly legend = fillLegend;
  protected readonly cells = computed(() => {
    const { year } = this.selectedDate();
    const [before, months, after] = [year - 1, year, year + 1].map((other) => this.monthsOf(other));
    const maximum = Math.max(...[...before, ...months, ...after].map(({ average }) => average));
    return months.map((month) => ({ ...month, fill: fillLevel(month.average, maximum) }));
  });

  private monthsOf(year: number) {
    return Array.from({ length: 12 }, (_, index) => {
      // Year and month are set together. Luxon shortens a day that the month lacks, so 31 January
      // leads to 30 April and not into May.
      const date = this.selectedDate().set({ year, month: index + 1 });
      const summary = this.summarize()(date.toMillis());
      // Dividing by the days makes months of different length comparable: 62 in January and 56 in
      // a February of 28 days both average 2.
      return { ...summary, date, average: summary.count / date.endOf('month').day || 0 };
    });
  }
}

/*
 * Lays out a month as one cell for each day. The supplied function sums up every day, then a
 * second pass shades the days against the busiest one, or places their dots on a clock face. The
 * second pass has to wait for all counts, since the maximum depends on them.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DateTime } from 'luxon';
import { DAY_MINUTES } from '../../../model/schedule-limits';
import { WEEKDAYS } from '../../../preview/period-texts';
import { type LegendItem, ScheduleLegendComponent } from '../../../preview/schedule-legend/schedule-legend.component';
import { type Mark, toneColor, visibleMarks } from '../../../preview/tones';
import { CalendarHeaderComponent } from '../calendar-header/calendar-header.component';
import { fillLegend, fillLevel, type Summarize } from '../period-summary';

const clockRadius = 25;
const dotRadius = 2;
const dotSlots = 48;

/** A month's header, days and legend. */
@Component({
  selector: 'rc-calendar-month-grid',
  imports: [CalendarHeaderComponent, MatTooltipModule, ScheduleLegendComponent],
  host: { class: 'stack' },
  templateUrl: './calendar-month-grid.component.html',
  styleUrl: './calendar-month-grid.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarMonthGridComponent {
  readonly selectedDate = input.required<DateTime>();
  readonly summarize = input.required<Summarize>();
  readonly legend = input<readonly (LegendItem | false)[]>(fillLegend);

  readonly monthChange = output<DateTime>();
  readonly dayChange = output<DateTime>();
  readonly back = output();

  protected readonly weekdays = WEEKDAYS;
  /**
   * Luxon counts weekdays from Monday as 1 to Sunday as 7, so a month that begins on a Wednesday
   * gives 3.
   */
  protected readonly firstColumn = computed(() => this.selectedDate().startOf('month').weekday);
  protected readonly cells = computed(() => {
    const days = Array.from({ length: this.selectedDate().endOf('month').day }, (_, index) => {
      // Keeps the selected time of day, so the function gets an instant within the day and not its
      // midnight.
      const date = this.selectedDate().set({ day: index + 1 });
      return { ...this.summarize()(date.toMillis()), date };
    });
    // Counts of 2, 4 and 8 give fills of 25, 50 and 100. If all are 0, the division has no result
    // and the fill becomes 0.
    const maximum = Math.max(...days.map(({ count }) => count));
    // An empty list of dots also counts as having dots, so such a day stays unfilled.
    return days.map((day) => ({
      ...day,
      fill: day.dots ? 0 : fillLevel(day.count, maximum),
      dots: visibleMarks(day.dots ?? [], DAY_MINUTES, dotSlots).map(placeOnClock),
    }));
  });
}

/** One turn is 24 hours, with midnight at the top. */
function placeOnClock({ minutes, tone, tooltip }: Mark) {
  // 06:00 is minute 360 and gives 1.57, a quarter turn: left is about 48 and bottom about 23. The
  // dot's radius is taken off because the two values place its edges, not its centre.
  const angle = ((minutes / 60) * 3.14) / 12;
  return {
    tooltip,
    color: toneColor(tone),
    bottom: clockRadius * (1 + Math.cos(angle)) - dotRadius,
    left: clockRadius * (1 + Math.sin(angle)) - dotRadius,
  };
}

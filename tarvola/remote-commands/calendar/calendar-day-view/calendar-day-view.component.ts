/*
 * Prepares the fixes of one day as labelled, coloured marks in time order. The base class gathers
 * the fixes of all rules; here they are reduced to one for each instant, sorted, and given a
 * label, a tone and a tooltip.
 */
import { ChangeDetectionStrategy, Component, computed, output } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DateTime } from 'luxon';
import type { Fix } from '../../model/calendar-calculation.service';
import { msToMin } from '../../model/schedule-frame';
import { timeText } from '../../preview/period-texts';
import { type LegendItem, ScheduleLegendComponent } from '../../preview/schedule-legend/schedule-legend.component';
import { toneColor, toneOfFix } from '../../preview/tones';
import { CalendarHeaderComponent } from '../frame/calendar-header/calendar-header.component';
import { ScheduleCalendarView } from '../schedule-calendar-view';

@Component({
  selector: 'rc-calendar-day-view',
  imports: [CalendarHeaderComponent, MatTooltipModule, ScheduleLegendComponent],
  host: { class: 'stack' },
  templateUrl: './calendar-day-view.component.html',
  styleUrl: './calendar-day-view.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CalendarDayViewComponent extends ScheduleCalendarView {
  readonly dayChange = output<DateTime>();
  readonly back = output();

  protected readonly toneColor = toneColor;
  /**
   * Without a skip count the list holds false in place of the last item, so its reader must accept
   * that.
   */
  protected readonly legend = computed((): (LegendItem | false)[] => [
    { label: 'Transmission', tone: 'transmission' },
    { label: 'Fix', tone: 'fix' },
    this.config().hasSkipCount && { label: 'Skip', tone: 'skip' },
  ]);

  /** One for each instant: where rules meet, a recorded fix wins over a skipped one. */
  protected readonly fixes = computed(() => {
    const midnight = this.selectedDate().startOf('day').toMillis();
    const byInstant = new Map<number, Fix>();
    // A skipped fix takes an instant that is still free, while a recorded one overwrites what is
    // there. The outcome is therefore the same whichever rule comes first.
    for (const fix of this.fixesInDay(midnight)) {
      if (!fix.isSkipped || !byInstant.has(fix.millis)) byInstant.set(fix.millis, fix);
    }
    // The map keeps the order of insertion, which follows the rules and not the clock.
    return [...byInstant.values()]
      .sort((one, other) => one.millis - other.millis)
      .map((fix) => {
        const label = timeText(msToMin(fix.millis - midnight));
        return { label, tone: toneOfFix(fix), tooltip: this.tooltipOf(fix, label) };
      });
  });
}

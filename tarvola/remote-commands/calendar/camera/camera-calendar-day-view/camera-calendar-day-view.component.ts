/*
 * Turns camera rules into what one day shows: active windows with a legend, and captures cut into
 * pages of tiles. Both start from the same midnight, derived from the selected date. Captures are
 * first merged over all rules and sorted, then the current page is sliced out and formatted.
 * Changing the day is left to the owner, while the page is state of this component.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { DateTime } from 'luxon';
import { schedulesInDay, timespanInDay } from '../../../model/camera-calculation';
import { isNonTimerTrigger } from '../../../model/camera-rule';
import type { DraftCameraRule } from '../../../model/rule-map';
import { msToMin } from '../../../model/schedule-frame';
import { timeText } from '../../../preview/period-texts';
import { type LegendItem, ScheduleLegendComponent } from '../../../preview/schedule-legend/schedule-legend.component';
import { CalendarTimespanComponent } from '../../calendar-timespan/calendar-timespan.component';
import { CalendarHeaderComponent } from '../../frame/calendar-header/calendar-header.component';

const pageSize = 20;

/** One day: the windows of the rules that wait for an event, and the timers' captures page by page. */
@Component({
  selector: 'rc-camera-calendar-day-view',
  imports: [
    CalendarHeaderComponent,
    CalendarTimespanComponent,
    MatButtonModule,
    MatIconModule,
    MatTooltipModule,
    ScheduleLegendComponent,
  ],
  host: { class: 'stack' },
  templateUrl: './camera-calendar-day-view.component.html',
  styleUrl: './camera-calendar-day-view.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraCalendarDayViewComponent {
  readonly rules = input.required<readonly DraftCameraRule[]>();
  /** In UTC. */
  readonly selectedDate = input.required<DateTime>();

  readonly dayChange = output<DateTime>();
  readonly back = output();

  private readonly midnight = computed(() => this.selectedDate().startOf('day').toMillis());

  protected readonly hasNonTimerRule = computed(() => this.rules().some(isNonTimerTrigger));
  protected readonly timespans = computed(() => this.rules().flatMap((rule) => timespanInDay(rule, this.midnight())));
  protected readonly legend = computed((): LegendItem[] => {
    // The set leaves one legend entry for each trigger label, in order of first appearance:
    // windows labelled A, B, A give two active entries.
    const labels = new Set(this.timespans().map(({ triggerLabel }) => triggerLabel));
    const active = Array.from(labels, (label): LegendItem => ({ label: `Active ${label}`, tone: 'beacon' }));
    return [...active, { label: 'Inactive', tone: 'inactive' }];
  });

  /**
   * Sorting comes before paging, so that captures of different rules interleave by time across the
   * pages.
   */
  private readonly captures = computed(() =>
    this.rules()
      .flatMap((rule) => schedulesInDay(rule, this.midnight()))
      .sort((one, other) => one.millis - other.millis),
  );
  /**
   * Can be set like a plain signal, but returns to 1 whenever the captures are calculated anew.
   * Otherwise a late page could stay selected on a day that has fewer pages.
   */
  protected readonly page = linkedSignal({ source: this.captures, computation: () => 1 });
  /**
   * 45 captures make 3 pages. A day without captures has 0, while the page stays at 1.
   */
  protected readonly lastPage = computed(() => Math.ceil(this.captures().length / pageSize));
  /**
   * Pages count from 1. Page 3 of 45 captures asks for positions 40 to 59 and gets the last five.
   * The size of a rule means seconds for a video and a number of pictures otherwise.
   */
  protected readonly tiles = computed(() =>
    this.captures()
      .slice((this.page() - 1) * pageSize, this.page() * pageSize)
      .map(({ millis, rule: { cameraScheduleRuleType, size } }) => ({
        time: timeText(msToMin(millis - this.midnight())),
        ...(cameraScheduleRuleType === 'VIDEO'
          ? { icon: 'videocam', amount: `${size}s`, tooltip: `Video ${size}s` }
          : { icon: 'photo_camera', amount: `${size}`, tooltip: `Photo ${size} count` }),
      })),
  );
}

/*
 * Maps a time span to the slider's scale of 0 to 100 and back. A move is emitted as times and
 * stored nowhere here, so the labels change only once the host passes a new `span`.
 */
import { type ChangeContext, NgxSliderModule, type Options } from '@angular-slider/ngx-slider';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { fromPercentages, type TimeSpan, timeText, toPercentages } from '../time-span';

/**
 * Without `enforceStep`, percentages computed from a span are not rounded to a step. Over bounds
 * of one day a step of 0.1 is 86.4 seconds.
 */
const sliderOptions: Options = {
  floor: 0,
  ceil: 100,
  step: 0.1,
  enforceStep: false,
  draggableRange: true,
  hideLimitLabels: true,
  hidePointerLabels: true,
  animate: false,
  ariaLabel: 'Start of the time window',
  ariaLabelHigh: 'End of the time window',
};

/** Picks a window between two times. It shows what its `span` says: the host decides what a move comes to. */
@Component({
  selector: 'desktop-time-slider',
  imports: [NgxSliderModule],
  templateUrl: './time-slider.component.html',
  styleUrl: './time-slider.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TimeSliderComponent {
  readonly bounds = input.required<TimeSpan>();
  /** The whole of the bounds when absent. */
  readonly span = input<TimeSpan>();

  readonly moved = output<TimeSpan>();

  protected readonly options = sliderOptions;
  protected readonly percentages = computed(() => toPercentages(this.span(), this.bounds()));
  protected readonly startDateLabel = computed(() => timeText((this.span() ?? this.bounds()).start));
  protected readonly endDateLabel = computed(() => timeText((this.span() ?? this.bounds()).end));

  /**
   * A missing upper value means the end of the bounds: with bounds of 0 to 60000, a value of 25
   * alone emits 15000 to 60000.
   */
  protected onMove({ value, highValue = 100 }: ChangeContext): void {
    this.moved.emit(fromPercentages({ start: value, end: highValue }, this.bounds()));
  }
}

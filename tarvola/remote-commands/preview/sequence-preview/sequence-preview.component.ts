/*
 * Derives the marks of one sequence from its input signals and recomputes them when one of those
 * inputs changes. The window's offset and duration are in minutes while the fix rate is in
 * seconds, so the rate is converted before the steps are laid out.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { fixMarks } from '../../model/fix-marks';
import { PeriodBarComponent } from '../period-bar/period-bar.component';
import { periodLabel, type StartDate } from '../period-texts';
import { stepPositions } from '../period-window';
import { type Mark, toneOfFix } from '../tones';

/** One sequence over one period of its rule, with its skipped, stored and transmitted fixes. */
@Component({
  selector: 'rc-sequence-preview',
  imports: [PeriodBarComponent],
  templateUrl: './sequence-preview.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SequencePreviewComponent {
  /** Seconds. */
  readonly fixRate = input<number>();
  readonly offset = input(0);
  readonly duration = input(0);
  readonly periodLength = input<number>();
  readonly startDate = input<StartDate>();
  readonly skipPosition = input<number>();
  readonly fixPerTransmission = input<number>();
  readonly isBeacon = input(false);

  protected readonly marks = computed((): Mark[] => {
    const window = { offset: this.offset(), duration: this.duration() };
    // A rate of 5400 seconds becomes a step of 90 minutes, and a missing rate a step of 0. The
    // index serves as the fix number, so skipping and transmitting are counted from 0 at the first
    // step.
    return stepPositions(window, (this.fixRate() ?? 0) / 60, this.periodLength()).map((minutes, fixNumber) => ({
      minutes,
      tone: toneOfFix(fixMarks(fixNumber, this.skipPosition(), this.fixPerTransmission())),
      tooltip: periodLabel(minutes, this.periodLength(), this.startDate()),
    }));
  });
}

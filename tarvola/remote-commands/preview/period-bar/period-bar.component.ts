import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatTooltipModule } from '@angular/material/tooltip';
import { periodTitles, type StartDate } from '../period-texts';
import { inactiveSegments } from '../period-window';
import { type Mark, type Tone, toneColor, visibleMarks } from '../tones';

const markSlots = 360;

/** One period as a bar under its titles, with its active window and its marks. Content is centred in the bar. */
@Component({
  selector: 'rc-period-bar',
  imports: [MatTooltipModule],
  templateUrl: './period-bar.component.html',
  styleUrl: './period-bar.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PeriodBarComponent {
  /** In minutes, like the offset and the duration. */
  readonly periodLength = input<number>();
  readonly offset = input(0);
  readonly duration = input(0);
  readonly startDate = input<StartDate>();
  readonly marks = input<readonly Mark[]>([]);
  readonly activeTone = input<Tone>('active');

  protected readonly titles = computed(() => periodTitles(this.periodLength(), this.startDate()));
  protected readonly segments = computed(() =>
    inactiveSegments({ offset: this.offset(), duration: this.duration() }, this.periodLength()),
  );
  protected readonly shownMarks = computed(() => visibleMarks(this.marks(), this.periodLength() || 1, markSlots));
  protected readonly toneColor = toneColor;

  protected percent(minutes: number): number {
    return (minutes * 100) / (this.periodLength() || 1);
  }
}

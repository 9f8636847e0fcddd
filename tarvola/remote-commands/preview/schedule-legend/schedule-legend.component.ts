/*
 * Takes labelled tones for a legend and gives its template the means to colour them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { type Tone, toneColor } from '../tones';

export interface LegendItem {
  label: string;
  tone: Tone;
}

@Component({
  selector: 'rc-schedule-legend',
  templateUrl: './schedule-legend.component.html',
  styleUrl: './schedule-legend.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleLegendComponent {
  /** A false entry is left out. */
  readonly items = input.required<readonly (LegendItem | false)[]>();

  /**
   * A template reaches only the members of its component, so the imported function needs a field.
   */
  protected readonly toneColor = toneColor;
}

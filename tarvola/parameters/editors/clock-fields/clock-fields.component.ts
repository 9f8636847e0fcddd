import { ChangeDetectionStrategy, Component, effect, input, output, viewChildren } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';
import { MatSelect, MatSelectModule } from '@angular/material/select';
import type { ClockTime } from './clock-time';

const upTo = (last: number) => Array.from({ length: last + 1 }, (_, count) => count);

/** The hour and minute selects. The hour 24 is the end of the day. */
@Component({
  selector: 'quillmark-parameter-clock-fields',
  imports: [MatIconModule, MatSelectModule],
  templateUrl: './clock-fields.component.html',
  styleUrl: './clock-fields.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClockFieldsComponent {
  readonly time = input.required<ClockTime>();
  readonly disabled = input(false);

  readonly timeChange = output<ClockTime>();

  protected readonly fields = [
    { part: 'hour', label: 'Hour', options: upTo(24) },
    { part: 'minute', label: 'Minute', options: upTo(59) },
  ] as const;

  private readonly selects = viewChildren(MatSelect);

  constructor() {
    // A binding would not take back a choice that the host has clamped to the time it had before.
    effect(() => {
      for (const [index, select] of this.selects().entries()) {
        select.value = this.time()[this.fields[index].part];
      }
    });
  }

  protected choose(part: keyof ClockTime, count: number): void {
    this.timeChange.emit({ ...this.time(), [part]: count });
  }
}

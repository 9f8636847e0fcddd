import { ChangeDetectionStrategy, Component, computed, effect, input, output, signal } from '@angular/core';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DurationFields } from '../../../model/duration-text';
import { DurationForm } from '../../duration-form';

/** The start or the end of a window. Each committed field is reported at once. */
@Component({
  selector: 'rc-sequence-time',
  imports: [HeaderFieldComponent, HeaderGroupComponent, HeaderItemComponent],
  templateUrl: './sequence-time.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SequenceTimeComponent {
  readonly heading = input.required<string>();
  readonly tooltip = input<string>();
  readonly text = input.required<string>();
  /** `day` is a position in `weekdays`. */
  readonly fields = input.required<DurationFields>();
  /** Empty unless the period is a week. */
  readonly weekdays = input<readonly string[]>([]);
  readonly maxHour = input<number>();
  readonly readonly = input(false);

  readonly committed = output<DurationFields>();

  protected readonly form = new DurationForm();
  protected readonly weekdayOptions = computed(() => this.weekdays().map((label, value) => ({ label, value })));
  private readonly commits = signal(0);

  constructor() {
    // Also after a commit that changed nothing, so that a clamped entry gives way to the stored time.
    effect(() => {
      this.commits();
      this.form.setValue(this.fields());
    });
  }

  protected commit(): void {
    this.committed.emit(this.form.wholeNumbers());
    this.commits.update((count) => count + 1);
  }
}

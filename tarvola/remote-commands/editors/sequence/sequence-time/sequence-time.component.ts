import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DurationFields } from '../../../model/duration-text';
import { DurationForm } from '../../duration-form';

/** The start or the end of a window. What was entered is applied as one time when the pop-up closes. */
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

  protected onOpenChange(isOpen: boolean): void {
    if (isOpen) this.form.reset(this.fields());
    else if (this.form.dirty) this.committed.emit(this.form.wholeNumbers());
  }
}

import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DurationFields } from '../../../model/duration-text';
import { PopUpEditor } from '../../pop-up-editor';

/** The start or the end of a window. Its `day` is a position in `weekdays`. */
@Component({
  selector: 'rc-sequence-time',
  imports: [HeaderFieldComponent, HeaderGroupComponent, HeaderItemComponent],
  templateUrl: './sequence-time.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SequenceTimeComponent extends PopUpEditor<DurationFields> {
  readonly heading = input.required<string>();
  readonly tooltip = input<string>();
  readonly text = input.required<string>();
  /** Empty unless the period is a week. */
  readonly weekdays = input<readonly string[]>([]);
  readonly maxHour = input<number>();

  protected readonly form = new FormGroup({
    day: new FormControl(0),
    hour: new FormControl(0),
    minute: new FormControl(0),
  });
  protected readonly weekdayOptions = computed(() => this.weekdays().map((label, value) => ({ label, value })));

  protected show(fields: DurationFields): void {
    this.form.reset(fields);
  }

  protected override apply(): void {
    const { day, hour, minute } = this.form.getRawValue();
    if (this.form.dirty) this.edited.emit({ day: day ?? 0, hour: hour ?? 0, minute: minute ?? 0 });
  }
}

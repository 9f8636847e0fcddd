/*
 * Edits one number in which 0 switches transmissions off and larger values count the fixes per
 * transmission. An effect copies the model into a type control and a number field, and apply turns
 * the two back into the single value.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input, model } from '@angular/core';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';

/** How many recorded fixes of a rule make one transmission. */
@Component({
  selector: 'rc-rule-transmission',
  imports: [HeaderFieldComponent, HeaderItemComponent],
  templateUrl: './rule-transmission.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleTransmissionComponent {
  /** 0 for no transmissions. */
  readonly count = model.required<number>();
  readonly maxTransmissionCount = input<number>();
  readonly isNoCommunication = input(false);
  readonly readonly = input(false);

  protected readonly options = [
    { value: 'no_transmission', label: 'No Transmissions' },
    { value: 'count', label: 'Fixes per transmission' },
  ];
  protected readonly transmissionType = new FormControl('count');
  protected readonly countField = new FormControl(1);
  /**
   * A count of 0 is falsy and falls through to the text, as it does without communication.
   */
  protected readonly text = computed(() => (!this.isNoCommunication() && this.count()) || 'No Transmissions');

  constructor() {
    effect(() => {
      const count = this.count();
      this.transmissionType.setValue(count === 0 ? 'no_transmission' : 'count');
      // Resetting also disables the field at 0, where no number applies.
      this.countField.reset({ value: count, disabled: count === 0 });
    });
  }

  protected apply(): void {
    // An empty field counts as 1. With a maximum of 5, a typed 9 becomes 5, and the 0 left over
    // from "No Transmissions" becomes 1.
    const typed = Math.trunc(this.countField.value ?? 1);
    const count = Math.max(1, Math.min(typed, this.maxTransmissionCount() ?? Infinity));
    // Written back by hand, because the effect does not run again when the corrected count equals
    // the model's present value.
    this.countField.setValue(count);
    this.count.set(this.transmissionType.value === 'count' ? count : 0);
  }
}

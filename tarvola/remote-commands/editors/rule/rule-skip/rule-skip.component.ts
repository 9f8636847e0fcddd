/*
 * Edits a rule's skip count, which has three meanings: undefined stands for the default, 0 for
 * sending every position, and a larger number for the positions to skip. The form splits this
 * single value into a type and a count, and show and applyCount translate between the two. The
 * base class calls show while the pop-up is closed, so the form follows the stored rule until the
 * user opens it.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DraftRule } from '../../../model/rule-map';
import { positive } from '../../../model/schedule-frame';
import { PopUpEditor } from '../../pop-up-editor';
import { skipSummary } from '../rule-texts';

/**
 * The default must stay first, because the options leave it out by slicing off the first entry.
 */
const skipTypes = [
  { value: 'default', label: 'Default Skip Count' },
  { value: 'no_skip', label: 'Send Every Position' },
  { value: 'skip', label: 'Count' },
];

/** How many positions a rule leaves out between two transmissions. */
@Component({
  selector: 'rc-rule-skip',
  imports: [HeaderFieldComponent, HeaderItemComponent],
  templateUrl: './rule-skip.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RuleSkipComponent extends PopUpEditor {
  readonly maxSkipCount = input.required<number>();
  readonly hasDefaultSkipCount = input(true);

  protected readonly form = new FormGroup({
    skipType: new FormControl('no_skip'),
    count: new FormControl<number | null>(null),
  });

  private readonly value = toSignal(this.form.valueChanges, { initialValue: this.form.value });
  protected readonly options = computed(() => skipTypes.slice(this.hasDefaultSkipCount() ? 0 : 1));
  protected readonly isCount = computed(() => this.value().skipType === 'skip');
  protected readonly text = computed(() => skipSummary(this.stored().skipCount));
  /**
   * An empty count is not reported, and neither is a count left in the form under another type.
   * With a maximum of 10, both 0 and 11 are out of bounds.
   */
  protected readonly isOutOfBounds = computed(() => {
    const { count } = this.value();
    return this.isCount() && count != null && (count < 1 || count > this.maxSkipCount());
  });

  /**
   * A stored count of 3 selects "Count", 0 selects "Send Every Position", and a missing one
   * selects the default with an empty field.
   */
  protected show({ skipCount }: DraftRule): void {
    const storedType = skipCount == null ? 'default' : 'no_skip';
    this.form.setValue({ skipType: (skipCount ?? 0) > 0 ? 'skip' : storedType, count: skipCount ?? null });
  }

  /**
   * Leaving "Count" replaces the old number, so it cannot come back later. Changing to "Count"
   * keeps what the field holds, and the result is emitted at once in each case.
   */
  protected onSkipTypeChanged(): void {
    if (!this.isCount()) this.form.patchValue({ count: this.form.value.skipType === 'no_skip' ? 0 : null });
    this.applyCount();
  }

  /** Under "Count", an empty or negative field leaves no position out. */
  protected applyCount(): void {
    const { skipType, count } = this.form.value;
    // Fractions are cut off, so 2.7 becomes 2. The default is sent as undefined, since 0 would
    // mean that no position is skipped.
    this.edited.emit({ skipCount: skipType === 'default' ? undefined : positive(Math.trunc(count ?? 0)) });
  }
}

import { ChangeDetectionStrategy, Component, computed, effect, input, linkedSignal, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import { DurationForm } from '../../duration-form';
import type { FixRateEntry } from '../fix-rate';

/** The fix rate or communication interval of a sequence. Typing is clamped at once, and applied when the pop-up closes. */
@Component({
  selector: 'rc-sequence-rate',
  imports: [HeaderFieldComponent, HeaderGroupComponent, HeaderItemComponent],
  templateUrl: './sequence-rate.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SequenceRateComponent {
  /** Seconds. */
  readonly fixRate = input<number>();
  readonly entry = input.required<FixRateEntry>();
  readonly isCommunication = input(false);
  readonly readonly = input(false);

  readonly applied = output<number | undefined>();

  protected readonly form = new DurationForm();
  private readonly fields = linkedSignal(() => this.entry().fieldsOf(this.fixRate()));
  protected readonly text = computed(() => this.entry().textOf(this.fields()));

  constructor() {
    effect(() => this.form.setValue(this.fields(), { emitEvent: false }));
    this.form.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.fields.set(this.entry().clamp(this.form.getRawValue())));
  }

  protected updateFixRate(isOpen: boolean): void {
    if (isOpen) return this.form.markAsPristine();
    if (!this.form.dirty) return;
    const rate = this.entry().rateOf(this.fields());
    this.fields.set(this.entry().fieldsOf(rate));
    this.applied.emit(rate);
  }
}

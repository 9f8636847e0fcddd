import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output } from '@angular/core';
import { outputToObservable, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';

/** One number field. Its bounds only limit the spinner. */
export interface Unit {
  label: string;
  /** What one of this unit adds to the amount; 1 unless given. */
  size?: number;
  min?: number;
  max?: number;
}

/**
 * One amount as number fields, from the largest unit to the smallest. The total is applied when the pop-up closes, and
 * its owner clamps it.
 */
@Component({
  selector: 'rc-unit-fields',
  imports: [HeaderFieldComponent],
  host: { style: 'display: contents' },
  templateUrl: './unit-fields.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnitFieldsComponent {
  readonly units = input.required<readonly Unit[]>();
  readonly amount = input.required<number | undefined>();

  readonly committed = output<number>();

  protected readonly fields = computed(() =>
    this.units().map((unit) => ({ min: 0, size: 1, ...unit, control: new FormControl<number | null>(null) })),
  );

  constructor() {
    effect(() => this.show());
    outputToObservable(inject(HeaderItemComponent).openChange)
      .pipe(takeUntilDestroyed())
      .subscribe((isOpen) => (isOpen ? this.show() : this.apply()));
  }

  private show(): void {
    const amount = this.amount();
    for (const [position, { size, control }] of this.fields().entries()) {
      const larger = this.fields()[position - 1]?.size ?? Infinity;
      control.reset(amount == null ? null : Math.trunc((amount % larger) / size));
    }
  }

  private apply(): void {
    if (!this.fields().some(({ control }) => control.dirty)) return;
    this.committed.emit(
      this.fields().reduce((total, { size, control }) => total + Math.trunc(control.value ?? 0) * size, 0),
    );
  }
}

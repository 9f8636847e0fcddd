import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { outputToObservable, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import { PopUpEditor } from '../pop-up-editor';

/** One number field. Its bounds only limit the spinner. */
export interface Unit {
  label: string;
  /** What one of this unit adds to the amount; 1 unless given. */
  size?: number;
  min?: number;
  max?: number;
}

/** One whole amount as number fields, from the largest unit to the smallest. Its owner clamps it. */
@Component({
  selector: 'rc-unit-fields',
  imports: [HeaderFieldComponent],
  host: { style: 'display: contents' },
  templateUrl: './unit-fields.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnitFieldsComponent extends PopUpEditor<number | undefined, number> {
  readonly units = input.required<readonly Unit[]>();
  /** What an empty field counts as. */
  readonly blank = input(0);

  protected readonly fields = computed(() =>
    this.units().map((unit) => ({ min: 0, size: 1, ...unit, control: new FormControl<number | null>(null) })),
  );

  constructor() {
    super();
    outputToObservable(inject(HeaderItemComponent).openChange)
      .pipe(takeUntilDestroyed())
      .subscribe((isOpen) => this.onOpenChange(isOpen));
  }

  protected show(amount: number | undefined): void {
    for (const [position, { size, control }] of this.fields().entries()) {
      const larger = this.fields()[position - 1]?.size ?? Infinity;
      control.reset(amount == null ? null : Math.trunc((amount % larger) / size));
    }
  }

  protected override apply(): void {
    const total = Math.round(
      this.fields().reduce((sum, { size, control }) => sum + (control.value ?? this.blank()) * size, 0),
    );
    if (this.fields().some(({ control }) => control.dirty)) this.edited.emit(total);
  }
}

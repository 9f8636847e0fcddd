import { ChangeDetectionStrategy, Component, computed, effect, input, output, signal } from '@angular/core';
import { FormControl } from '@angular/forms';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';

/** One number field. Its bounds only limit the spinner. */
export interface Unit {
  label: string;
  /** What one of this unit adds to the amount; 1 unless given. */
  size?: number;
  min?: number;
  max?: number;
}

/** One amount as number fields, from the largest unit to the smallest. Its owner clamps what is entered. */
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
  /** Fields that add up to nothing stay as typed, since the next one is about to be filled in. */
  readonly keepsZero = input(false);

  readonly committed = output<number>();

  protected readonly fields = computed(() =>
    this.units().map((unit) => ({ min: 0, size: 1, ...unit, control: new FormControl<number | null>(null) })),
  );
  private readonly commits = signal(0);
  private isHoldingZero = false;

  constructor() {
    // Also after a commit that changed nothing, so that a clamped entry gives way to the stored amount.
    effect(() => {
      this.commits();
      const [fields, amount] = [this.fields(), this.amount()];
      if (!this.isHoldingZero) {
        for (const [position, { size, control }] of fields.entries()) {
          const larger = fields[position - 1]?.size ?? Infinity;
          control.setValue(amount == null ? null : Math.trunc((amount % larger) / size));
        }
      }
      this.isHoldingZero = false;
    });
  }

  protected commit(): void {
    const total = this.fields().reduce((sum, { size, control }) => sum + Math.trunc(control.value ?? 0) * size, 0);
    this.isHoldingZero = this.keepsZero() && total === 0;
    this.committed.emit(total);
    this.commits.update((count) => count + 1);
  }
}

/*
 * Edits a number that may be shown in a choice of units. The value is held in the base unit, and
 * displayValue divides it by the selected factor while emit multiplies it back. The unit itself is
 * not part of the value, so selectedFactor works it out from the value and the user's last choice.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { clamp } from '#common/clamp';
import { optionalNumber } from '#web/shared/forms/optional-number';
import type { IntegerFilterOptions } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';
import { NumberFieldDirective } from '../number-field.directive';

@Component({
  selector: 'table-datatable-filter-integer',
  imports: [FilterFrameComponent, MatInputModule, MatSelectModule, NumberFieldDirective],
  templateUrl: './datatable-filter-integer.component.html',
  styleUrl: './datatable-filter-integer.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterIntegerComponent extends ExpandableFilterEditor<number> {
  readonly options = input<IntegerFilterOptions>();
  readonly hideToggle = input(false);

  protected readonly units = computed(() => this.options()?.units ?? []);
  private readonly chosenFactor = signal<number | undefined>(undefined);

  /** The unit that the user has worked with while it fits the value, else the largest one that does. */
  protected readonly selectedFactor = computed(() => {
    // With factors 1, 60 and 3600, the value 7200 shows as 2 in the last unit, or as 120 if 60 was
    // chosen. The units must be listed in ascending order, as the last fitting one is taken. Empty
    // and 0 fit none and keep the chosen unit, else the first.
    const value = this.value();
    const chosen = this.chosenFactor();
    const fitting = value ? this.units().filter(({ factor }) => value % factor === 0) : [];
    const isChosenKept = fitting.some(({ factor }) => factor === chosen);
    return (isChosenKept ? chosen : fitting.at(-1)?.factor) ?? chosen ?? this.units().at(0)?.factor ?? 1;
  });

  protected readonly displayValue = computed(() => {
    const value = this.value();
    return value == null ? undefined : value / this.selectedFactor();
  });

  protected onInputChange(text: string): void {
    const typed = optionalNumber(text);
    const { min = -Infinity, max = Infinity } = this.options() ?? {};
    // Without units 2.7 becomes 2; with them a fraction is kept, so 1.5 at factor 3600 emits 5400.
    // The limits apply to the number as typed, before the multiplication.
    const number = typed !== undefined && this.units().length === 0 ? Math.trunc(typed) : typed;
    this.emit(number === undefined ? undefined : clamp(number, min, max), this.selectedFactor());
  }

  protected onUnitChange(factor: number): void {
    // Read before the factor changes, because displayValue depends on it: 2 at factor 60 would
    // otherwise read as 120 at factor 1.
    const shown = this.displayValue();
    this.chosenFactor.set(factor);
    if (shown !== undefined) this.emit(shown, factor);
  }

  private emit(shown: number | undefined, factor: number): void {
    // Remembering the factor keeps the unit steady: typing 60 at factor 60 gives 3600, which would
    // otherwise jump to 1 at factor 3600.
    this.chosenFactor.set(factor);
    this.valueChange.emit(shown === undefined ? undefined : shown * factor);
  }
}

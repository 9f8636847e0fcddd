/*
 * Edits a minimum and maximum for each key of the options. Typed text goes into localValue, from
 * which groups derives the fields, their errors and whether the bounds are reversed. The change is
 * emitted only if the edited group passes these checks; until then the typed bounds stay local.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';
import { MatInputModule } from '@angular/material/input';
import { optionalNumber } from '#web/shared/forms/optional-number';
import type { Bounds, MinMaxFilterOptions, MinMaxFilterValue } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';
import { NumberFieldDirective } from '../number-field.directive';

const ends = [
  { end: 'min', label: 'Min' },
  { end: 'max', label: 'Max' },
] as const;

@Component({
  selector: 'table-datatable-filter-min-max',
  imports: [FilterFrameComponent, MatInputModule, NumberFieldDirective],
  templateUrl: './datatable-filter-min-max.component.html',
  styleUrl: './datatable-filter-min-max.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterMinMaxComponent extends ExpandableFilterEditor<MinMaxFilterValue> {
  readonly options = input.required<MinMaxFilterOptions>();

  /** Also holds bounds that were typed but are not valid, until the filter closes. */
  private readonly localValue = linkedSignal<MinMaxFilterValue>(() => (this.expanded() && this.value()) || {});

  protected readonly groups = computed(() =>
    Object.entries(this.options()).map(([key, limits]) => {
      const bounds: Bounds = this.localValue()[key] ?? {};
      const fields = ends.map(({ end, label }) => ({
        end,
        label,
        value: bounds[end],
        error: limitError(bounds[end], limits),
      }));
      // A missing bound counts as infinite, so a lone minimum is never reversed. Bounds of 5 and 3
      // are, equal ones are not.
      return { key, limits, fields, isReversed: (bounds.min ?? -Infinity) > (bounds.max ?? Infinity) };
    }),
  );

  protected onFilterChange(key: string, end: keyof Bounds, text: string): void {
    const bounds = { ...this.localValue()[key], [end]: optionalNumber(text) };
    const value = { ...this.localValue(), [key]: bounds };
    // A group without bounds is dropped, so clearing the last one leaves no keys and emits
    // undefined, not an empty object.
    if (bounds.min === undefined && bounds.max === undefined) delete value[key];
    this.localValue.set(value);

    // Read after localValue is set, so the checks already see the new bound.
    const group = this.groups().find((candidate) => candidate.key === key);
    if (!group?.isReversed && !group?.fields.some(({ error }) => error)) {
      this.valueChange.emit(Object.keys(value).length > 0 ? value : undefined);
    }
  }
}

/**
 * The limits themselves are allowed: with 0 to 100, the value 100 passes and 101 gives "Value >
 * 100".
 */
function limitError(value: number | undefined, { min = -Infinity, max = Infinity }: Bounds): string | undefined {
  if (value === undefined) return undefined;
  if (value < min) return `Value < ${min}`;
  return value > max ? `Value > ${max}` : undefined;
}

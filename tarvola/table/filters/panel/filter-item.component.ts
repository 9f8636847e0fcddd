/*
 * Stands between the panel and the editors, so that the panel can treat all kinds of filter alike.
 * The definition, the value and the open state come in, and wishes to toggle or change go out; no
 * state is kept here. Values travel untyped, and `valueFor` gives them the type that goes with the
 * filter's definition.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { DatatableFilterBooleanComponent } from '../editors/boolean/datatable-filter-boolean.component';
import { DatatableFilterDateComponent } from '../editors/date/datatable-filter-date.component';
import { DatatableFilterInputComponent } from '../editors/input/datatable-filter-input.component';
import { DatatableFilterIntegerComponent } from '../editors/integer/datatable-filter-integer.component';
import { DatatableFilterMinMaxComponent } from '../editors/min-max/datatable-filter-min-max.component';
import { DatatableFilterMultiSelectComponent } from '../editors/multi-select/datatable-filter-multi-select.component';
import { DatatableFilterProcessIdComponent } from '../editors/process-id/datatable-filter-process-id.component';
import { DatatableFilterSingleDateComponent } from '../editors/single-date/datatable-filter-single-date.component';
import { DatatableFilterSingleSelectComponent } from '../editors/single-select/datatable-filter-single-select.component';
import { DatatableFilterTimeComponent } from '../editors/time/datatable-filter-time.component';
import type { PanelFilter } from '../values-of-filters';

/** Picks the editor of a filter's kind. */
@Component({
  selector: 'table-filter-item',
  imports: [
    DatatableFilterBooleanComponent,
    DatatableFilterDateComponent,
    DatatableFilterInputComponent,
    DatatableFilterIntegerComponent,
    DatatableFilterMinMaxComponent,
    DatatableFilterMultiSelectComponent,
    DatatableFilterProcessIdComponent,
    DatatableFilterSingleDateComponent,
    DatatableFilterSingleSelectComponent,
    DatatableFilterTimeComponent,
  ],
  templateUrl: './filter-item.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilterItemComponent {
  readonly filter = input.required<PanelFilter>();
  readonly value = input<unknown>();
  /**
   * Decided by the owner; `toggled` merely asks for a change.
   */
  readonly expanded = input.required<boolean>();

  readonly toggled = output();
  /**
   * Untyped like `value`, since the editors report different shapes.
   */
  readonly valueChange = output<unknown>();

  /** Values are kept by title alone; it is the definition that tells their shape. */
  protected valueFor<Filter extends PanelFilter>(_filter: Filter): Filter['defaultValue'] {
    // Null becomes undefined, while false, 0 and empty text are kept because `??` replaces just
    // null and undefined. The cast checks nothing at run time: the parameter serves to infer the
    // type, so a value stored in another shape would pass as it is.
    return (this.value() ?? undefined) as Filter['defaultValue'];
  }
}

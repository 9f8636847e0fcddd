/*
 * Edits a date range by passing on each changed bound together with the ones already set.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import type { DateFilterValue } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';

@Component({
  selector: 'table-datatable-filter-date',
  imports: [DatepickerComponent, FilterFrameComponent],
  templateUrl: './datatable-filter-date.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterDateComponent extends ExpandableFilterEditor<DateFilterValue> {
  protected change(bound: DateFilterValue): void {
    // A bound missing from the change keeps its value, while one given as undefined overwrites it.
    this.valueChange.emit({ ...this.value(), ...bound });
  }
}

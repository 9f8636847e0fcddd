/*
 * Lets a filter hold one day, kept as an ISO string. The picker's limits may come as text, `Date`
 * or luxon `DateTime`, and `isoText` brings them into one form for the template.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DatepickerComponent } from '#web/shared/inputs/datepicker/datepicker.component';
import type { SingleDateFilterOptions } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';
import { FilterFrameComponent } from '../frame/filter-frame.component';

@Component({
  selector: 'table-datatable-filter-single-date',
  imports: [DatepickerComponent, FilterFrameComponent],
  templateUrl: './datatable-filter-single-date.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterSingleDateComponent extends ExpandableFilterEditor<string> {
  readonly options = input<SingleDateFilterOptions>();

  /**
   * `valueOf` gives epoch milliseconds for both object types, so one path serves them; text and
   * undefined pass through unchanged.
   */
  protected isoText(limit: SingleDateFilterOptions['min']): string | undefined {
    return typeof limit === 'object' ? new Date(limit.valueOf()).toISOString() : limit;
  }
}

/*
 * Offers a list of options of which one can be picked. The value's type is unknown because an
 * option's item may be anything, even false; the value and its reporting are inherited from
 * `ExpandableFilterEditor`.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SelectionFilterWithHeaderComponent } from '../../../filter-controls/selection-filter-with-header/selection-filter-with-header.component';
import type { DatatableFilterOption } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';

@Component({
  selector: 'table-datatable-filter-single-select',
  imports: [SelectionFilterWithHeaderComponent],
  templateUrl: './datatable-filter-single-select.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterSingleSelectComponent extends ExpandableFilterEditor<unknown> {
  readonly options = input<readonly DatatableFilterOption[]>();
}

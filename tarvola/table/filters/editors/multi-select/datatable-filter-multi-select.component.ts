/*
 * Adapts the chips filter control to the editor contract for a filter with several chosen values,
 * adding its options and disabled state.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ChipsFilterWithHeaderComponent } from '../../../filter-controls/chips-filter-with-header/chips-filter-with-header.component';
import type { DatatableFilterOption } from '../../filter-values';
import { ExpandableFilterEditor } from '../filter-editor';

@Component({
  selector: 'table-datatable-filter-multi-select',
  imports: [ChipsFilterWithHeaderComponent],
  templateUrl: './datatable-filter-multi-select.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterMultiSelectComponent extends ExpandableFilterEditor<readonly unknown[]> {
  /**
   * May be undefined, as a filter can be defined without options; sorting by label has been done
   * by the filter service.
   */
  readonly options = input<readonly DatatableFilterOption[]>();
  readonly disabled = input(false);
}

/*
 * Edits a filter that is either true or not set at all.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FilterHeaderComponent } from '../../../filter-controls/filter-header/filter-header.component';
import { FilterEditor } from '../filter-editor';

@Component({
  selector: 'table-datatable-filter-boolean',
  imports: [FilterHeaderComponent],
  templateUrl: './datatable-filter-boolean.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterBooleanComponent extends FilterEditor<boolean> {
  protected toggle(): void {
    // Switching off emits undefined instead of false, so the filter is cleared and does not look
    // for false.
    this.valueChange.emit(this.value() === true ? undefined : true);
  }
}

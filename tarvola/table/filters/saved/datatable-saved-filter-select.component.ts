/*
 * Shows the saved filters as a select and reports the id of the picked one; the choice itself is
 * an input, so it follows the owner and may differ from the last pick.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatSelectModule } from '@angular/material/select';
import type { SelectionFilter, SelectionFilterId } from '../selection-filter';

@Component({
  selector: 'table-datatable-saved-filter-select',
  imports: [MatSelectModule],
  templateUrl: './datatable-saved-filter-select.component.html',
  styles: ':host { display: block; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableSavedFilterSelectComponent {
  readonly filters = input<readonly SelectionFilter[]>([]);
  readonly value = input<SelectionFilterId>();

  readonly valueChange = output<SelectionFilterId>();
}

/*
 * Derives the header checkbox's state from the ids it is given and the shared selection, and
 * applies a click on it to that selection.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { type RowId, TableSelectionService } from '../table-selection.service';

@Component({
  selector: 'table-datatable-header-checkbox',
  imports: [MatCheckboxModule],
  templateUrl: './datatable-header-checkbox.component.html',
  styleUrl: '../../cells/checkbox/datatable-checkbox.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableHeaderCheckboxComponent {
  readonly ids = input.required<readonly RowId[]>();

  private readonly selectionService = inject(TableSelectionService);

  protected readonly isAnySelected = computed(() => this.ids().some((id) => this.selectionService.isSelected(id)));
  /**
   * `every` is true for an empty list, so without the first condition a table with no rows would
   * count as fully selected.
   */
  protected readonly areAllSelected = computed(
    () => this.isAnySelected() && this.ids().every((id) => this.selectionService.isSelected(id)),
  );

  protected toggle(checked: boolean): void {
    if (checked) {
      this.selectionService.selectMultiple(this.ids());
    } else {
      // This reaches further than `ids`: it also clears the single selection, the highlight and
      // ticks on ids not listed here.
      this.selectionService.deselectAll();
    }
  }
}

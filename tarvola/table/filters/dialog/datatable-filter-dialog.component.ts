/*
 * Shows the filter panel in a dialog and holds its own signals for values and saved filters, so
 * the display changes without waiting for the page. Each handler updates these signals first and
 * then emits, and the opener passes the event on. Since the opener also writes activeFilters and
 * extraFilterValues from outside, its values replace the local ones whenever they change.
 */
import { ChangeDetectionStrategy, Component, output, signal } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogContent } from '#web/shared/dialog/dialog-content';
import { recordTexts } from '#web/shared/format/record-texts';
import { type DatatableFilterChange, type DatatableFilterValues, withExtraValues } from '../filter-values';
import { DatatableFiltersComponent } from '../panel/datatable-filters.component';
import type { SelectionFilter, SelectionFilterEdit, SelectionFilterId, SelectionFilterSave } from '../selection-filter';
import { type PanelFilter, valuesOfFilters } from '../values-of-filters';

export interface FilterDialogData {
  filters: readonly PanelFilter[];
  activeFilters: DatatableFilterValues;
  extraFilterValues: DatatableFilterValues;
  selectionFilters?: readonly SelectionFilter[];
  selectedSelectionFilter?: SelectionFilterId;
}

/** The filter panel of a narrow window. It works on copies of its data and passes every change on at once. */
@Component({
  selector: 'table-datatable-filter-dialog',
  imports: [CardComponent, DatatableFiltersComponent],
  templateUrl: './datatable-filter-dialog.component.html',
  styles: 'quillmark-card { --card-padding: 4px 16px 12px; }',
  // What is typed takes effect at once, so the frame has nothing to keep from being lost.
  host: { '(input)': '$event.stopPropagation()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableFilterDialogComponent extends DialogContent<FilterDialogData> {
  readonly filterChange = output<DatatableFilterChange>();
  readonly selectionFilterChange = output<SelectionFilterId>();
  readonly saveSelectionFilter = output<SelectionFilterSave>();
  readonly editSelectionFilter = output<SelectionFilterEdit>();
  readonly deleteSelectionFilter = output<SelectionFilterId>();

  /**
   * Public because the opener writes to it while the dialog is open. The initializers read data,
   * so the base class must have provided it by the time its constructor ends.
   */
  readonly activeFilters = signal(this.data.activeFilters);
  readonly extraFilterValues = signal(this.data.extraFilterValues);
  protected readonly selectionFilters = signal(this.data.selectionFilters ?? []);
  protected readonly selectedSelectionFilter = signal(this.data.selectedSelectionFilter);

  protected onFilterChange(change: DatatableFilterChange): void {
    this.activeFilters.update((values) => ({ ...values, [change.title]: change.value }));
    this.filterChange.emit(change);
  }

  protected onSelectionFilterChange(id: SelectionFilterId): void {
    const chosen = this.selectionFilters().find((filter) => filter.id === id);
    this.selectedSelectionFilter.set(id);
    // The saved filter's values replace all earlier ones instead of being merged into them; the
    // extra values are then added again.
    const values = valuesOfFilters(this.data.filters, chosen?.filterValues);
    this.activeFilters.set(withExtraValues(values, this.extraFilterValues()));
    this.selectionFilterChange.emit(id);
  }

  /**
   * The edited filter also becomes the chosen one, and its place in the list stays the same.
   */
  protected onEdit(edit: SelectionFilterEdit): void {
    this.selectionFilters.update((filters) =>
      filters.map((filter) => (filter.id === edit.id ? edited(filter, edit) : filter)),
    );
    this.selectedSelectionFilter.set(edit.id);
    this.editSelectionFilter.emit(edit);
  }

  protected onDelete(id: SelectionFilterId): void {
    this.selectionFilters.update((filters) => filters.filter((filter) => filter.id !== id));
    // Deleting a filter that is not chosen leaves the choice alone.
    this.selectedSelectionFilter.update((selected) => (selected === id ? undefined : selected));
    this.deleteSelectionFilter.emit(id);
  }
}

function edited(
  filter: SelectionFilter,
  { name, filterValues, showOnDashboard }: SelectionFilterEdit,
): SelectionFilter {
  // Only the displayed name is shortened; storageName keeps it in full.
  const trimmedName = recordTexts.trimString(name, 18);
  // A trimmed name "Open" with count 3 gives "Open (3)". A count of 0 is shown as well, since only
  // undefined leaves the brackets out.
  const label = filter.count === undefined ? trimmedName : `${trimmedName} (${filter.count})`;
  return { ...filter, label, trimmedName, storageName: name, filterValues, showOnDashboard };
}

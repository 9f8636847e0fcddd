/*
 * Derives the dashboard's view of the saved filters from shared state. The stored service holds
 * the active filter, the computed signals narrow it down to one offered filter and its records,
 * and an effect writes that choice back when the two differ. Creating an instance needs an
 * injection context and already clears the active group values of its kind.
 */
import { computed, effect, inject, untracked } from '@angular/core';
import { MobileService } from '#web/core/services/mobile.service';
import type { FilterKind, SavedSelectionFilter } from '#web/items/filters/saved-filters';
import { StoredDatatableFiltersService } from '#web/items/filters/stored-datatable-filters.service';
import { TreeSelectionService } from '#web/items/tree/tree-selection.service';

/** The saved filters of one kind that the dashboard offers, and the records that the chosen one selects. */
export class DashboardFilters {
  private readonly stored = inject(StoredDatatableFiltersService);
  private readonly treeSelection = inject(TreeSelectionService);
  private readonly isNarrow = inject(MobileService).isOn;

  /**
   * Each filter is copied before it gets its label, so the stored one stays as it is. `kind` is
   * read lazily, after the constructor has set it.
   */
  readonly filters = computed(() =>
    this.stored
      .savedSelectionFilters(this.kind)
      .filter(({ showOnDashboard, defaultFilter }) => showOnDashboard || defaultFilter)
      .map((filter) => ({ ...filter, label: this.labelOf(filter) })),
  );
  /**
   * Prefers the active filter, then a default, then the first offered, and is `undefined` if none
   * is offered. With 2 and 3 offered, 1 active and no default, it gives 2.
   */
  readonly selected = computed(() => {
    const filters = this.filters();
    const activeId = this.stored.activeFilter(this.kind);
    return (
      filters.find(({ id }) => id === activeId) ?? filters.find(({ defaultFilter }) => defaultFilter) ?? filters.at(0)
    );
  });
  readonly data = computed(() => this.stored.getDashboardDataBySavedSelectionFilter(this.kind, this.selected()?.id));
  readonly dataIds = computed(() => this.data().map(({ id }) => id));

  constructor(readonly kind: FilterKind) {
    this.stored.setActiveGroupValues(kind, []);
    // An active filter that the dashboard does not offer gives way to the one shown.
    effect(() => {
      // Once `activate` has run, the active id equals the shown one, so the effect settles.
      // `untracked` keeps signals read inside `activate` from becoming dependencies. While no
      // filter is offered, the active one is left alone.
      const id = this.selected()?.id;
      if (id !== undefined && id !== this.stored.activeFilter(kind)) untracked(() => this.activate(id));
    });
  }

  /**
   * Group values and tree selection of this kind are cleared with every change, so nothing chosen
   * under the previous filter narrows the new one. Other kinds keep their selection.
   */
  activate(id: number): void {
    this.stored.setActiveGroupValues(this.kind, []);
    this.stored.setActiveFilter(this.kind, id);
    this.treeSelection.setSelectionFor(this.kind, []);
  }

  /**
   * The trimmed name wins over the storage name, and the label is the last resort. On a narrow
   * screen `Reception by GSM` becomes `Recp by GSM`.
   */
  private labelOf({ trimmedName, storageName, label }: SavedSelectionFilter): string {
    const name = trimmedName ?? storageName ?? label;
    return this.isNarrow() ? name.replace('Reception', 'Recp') : name;
  }
}

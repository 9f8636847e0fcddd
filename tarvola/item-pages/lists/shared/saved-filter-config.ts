/*
 * Turns the stored filters of a kind into the configuration of a table's filter panel. The
 * configuration is a computed signal, so a change to the saved filters or to the active one
 * produces a new object for the panel. User actions go the other way, into the same service:
 * picking a filter sets the active one, while adding, editing and deleting also reload the page's
 * filters.
 */
import { computed, inject, type Signal } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { AnyItemDto } from '#common/records/items/any-item';
import { runNow } from '#web/core/requests/run-now';
import { groupsFilterTitle } from '#web/items/filters/common-filters';
import type { FilterKind } from '#web/items/filters/saved-filters';
import { StoredDatatableFiltersService } from '#web/items/filters/stored-datatable-filters.service';
import type { DatatableFilterConfig } from '#web/table/filters/datatable-filter';

const pages = { collar: 'COLLARS', animal: 'ANIMALS' } as const;

/** A list's filter panel, tied to the saved filters that it shares with the item tree and the dashboard. */
export function savedFilterConfig(kind: FilterKind): Signal<DatatableFilterConfig<AnyItemDto>> {
  const stored = inject(StoredDatatableFiltersService);
  const page = pages[kind];
  // Reloads once the change emits a value. A failed change emits none, so the filters stay as they
  // were.
  const reloadAfter = (change: Observable<unknown>) => runNow(change.pipe(tap(() => stored.loadFilters(page))));

  return computed(() => ({
    filters: stored[`${kind}DatatableFilters`](),
    position: 'left',
    selectionFilters: stored.savedSelectionFilters(kind),
    selectedSelectionFilter: stored.activeFilter(kind),
    extraFilterValues: stored.activeGroupFilterValues(kind),
    onFilterChange: ({ title }) => {
      // Changing a single value by hand means the panel no longer matches the saved filter, so
      // that one stops being active. The group values are kept separately and are emptied just
      // when the groups filter itself was changed.
      stored.clearActiveFilter(kind);
      if (title === groupsFilterTitle) stored.setActiveGroupValues(kind, []);
    },
    onSelectionFilterChange: (id) => stored.setActiveFilter(kind, id),
    onSaveSelectionFilter: ({ name, filterValues, showOnDashboard }) =>
      reloadAfter(stored.addFilter(page, name, filterValues, showOnDashboard)),
    onEditSelectionFilter: ({ id, name, filterValues, showOnDashboard }) =>
      reloadAfter(stored.editFilter(page, id, name, filterValues, showOnDashboard)),
    // A deleted filter that is still the active one then gives way to the default one.
    onDeleteSelectionFilter: (id) => reloadAfter(stored.deleteFilter(id)),
  }));
}

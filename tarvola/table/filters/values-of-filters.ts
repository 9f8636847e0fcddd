import type { DatatableFilter } from './datatable-filter';
import { type DatatableFilterValues, isFilterValueSet } from './filter-values';

/** A definition for any kind of row, as the panel sees it. */
export type PanelFilter = DatatableFilter<never>;

/** A page hears of an emptied list filter as no value. */
export function reportedValue(filter: PanelFilter | undefined, value: unknown): unknown {
  const holdsList = filter?.type === 'multi-select' || filter?.type === 'process-id';
  return holdsList && !isFilterValueSet(value) ? undefined : value;
}

/** The values that belong to one of the filters. */
export function valuesOfFilters(
  filters: readonly PanelFilter[],
  values: DatatableFilterValues = {},
): DatatableFilterValues {
  const entries = filters.map((filter) => [filter.title, reportedValue(filter, values[filter.title])]);
  return Object.fromEntries(entries.filter(([, value]) => value != null));
}

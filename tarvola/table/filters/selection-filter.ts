import type { DatatableFilterValues } from './filter-values';

export type SelectionFilterId = number | string;

/** A saved set of filter values, as a table shows it. */
export interface SelectionFilter {
  id: SelectionFilterId;
  /** `trimmedName`, followed by `count` in parentheses. */
  label: string;
  storageName?: string;
  trimmedName?: string;
  count?: number;
  filterValues?: DatatableFilterValues;
  defaultFilter?: boolean;
  readonly?: boolean;
  showOnDashboard?: boolean;
}

export interface SelectionFilterSave {
  name: string;
  filterValues: DatatableFilterValues;
  showOnDashboard: boolean;
}

export interface SelectionFilterEdit extends SelectionFilterSave {
  id: SelectionFilterId;
}

export function selectionFilterName(filter: SelectionFilter | undefined): string {
  return filter?.storageName ?? filter?.label ?? '';
}

import type {
  DatatableFilterChange,
  DatatableFilterOption,
  DatatableFilterValues,
  DateFilterValue,
  IntegerFilterOptions,
  MinMaxFilterOptions,
  MinMaxFilterValue,
  SingleDateFilterOptions,
  TimeFilterOptions,
  TimeFilterValue,
} from './filter-values';
import type { SelectionFilter, SelectionFilterEdit, SelectionFilterId, SelectionFilterSave } from './selection-filter';

/** What all kinds share. The callbacks are methods, so that a page may name the type of its own option items. */
export interface FilterDefinition<Row, Value = unknown> {
  /** The heading, and the key of the value wherever it is kept. */
  title: string;
  defaultValue?: Value;
  /** Gets no value when the filter was cleared. */
  onChange?(value: Value | undefined): void;
  /** Called only while the value is set. */
  filter?(row: Row, value: Value): boolean;
  disabled?: boolean;
  /** The filter is always open. */
  hideToggle?: boolean;
}

interface Choices {
  options?: readonly DatatableFilterOption[];
  /** The options are sorted by label unless this is false. */
  sortOptions?: boolean;
}

interface FilterKinds {
  input: { value: unknown; own: { options: (text: string) => unknown; placeholder?: string; tooltip?: string } };
  'process-id': { value: readonly string[]; own: unknown };
  'multi-select': { value: readonly unknown[]; own: Choices };
  'single-select': { value: unknown; own: Choices };
  boolean: { value: boolean; own: unknown };
  date: { value: DateFilterValue; own: unknown };
  'single-date': { value: string; own: { options?: SingleDateFilterOptions } };
  integer: { value: number; own: { options?: IntegerFilterOptions } };
  minMax: { value: MinMaxFilterValue; own: { options: MinMaxFilterOptions } };
  time: { value: TimeFilterValue; own: { options?: TimeFilterOptions } };
}

export type DatatableFilterType = keyof FilterKinds;

export type DatatableFilter<Row> = {
  [Type in DatatableFilterType]: { type: Type } & FilterDefinition<Row, FilterKinds[Type]['value']> &
    FilterKinds[Type]['own'];
}[DatatableFilterType];

export interface DatatableFilterConfig<Row> {
  filters: readonly DatatableFilter<Row>[];
  position?: 'left' | 'right';
  width?: number;
  hasApplyButton?: boolean;
  saveStateInSession?: boolean;
  /** Until the user has toggled the panel, show it only when some filter is set. */
  isCollapsed?: boolean;
  /** Hide the panel while rows are selected. */
  toggleOnSelection?: boolean;
  /** A change of values leaves the table on its page. */
  keepsPage?: boolean;
  selectionFilters?: readonly SelectionFilter[];
  selectedSelectionFilter?: SelectionFilterId;
  /** Values chosen outside the panel. */
  extraFilterValues?: DatatableFilterValues;
  onFilterChange?: (change: DatatableFilterChange) => void;
  onSelectionFilterChange?(id: SelectionFilterId): void;
  onSaveSelectionFilter?: (filter: SelectionFilterSave) => void;
  onEditSelectionFilter?: (filter: SelectionFilterEdit) => void;
  onDeleteSelectionFilter?(id: SelectionFilterId): void;
}

import type { WritableSignal } from '@angular/core';
import type { MaybeReactive } from '#web/shared/components/card/header-icon-button';
import type { DatatableFilterConfig } from '../filters/datatable-filter';
import type { RowId } from '../selection/table-selection.service';
import type { DatatableColumn, StyleMap } from './datatable-column';

/**
 * Everything that tells one table from another. The table calls the functions in here while it renders and keeps
 * their results, so whatever they depend on besides the row has to be a signal.
 */
export interface DatatableConfig<Row> {
  /** Keys the stored column settings and filter state. */
  uniqueId: string;
  title?: string;
  columns: readonly DatatableColumn<Row>[];
  hideHeader?: boolean;
  noDataText?: string;
  /** Start in compact mode unless the stored settings say otherwise; also offers the compact-mode button. */
  compact?: boolean;
  showCompactModeIcon?: boolean;
  hideCompactModeIcon?: boolean;
  disableEditColumns?: boolean;
  disableDragColumns?: boolean;
  disablePagination?: boolean;
  pagination?: DatatablePaginationConfig;
  disableSort?: boolean;
  sort?: DatatableSortConfig;
  search?: DatatableSearchConfig;
  select?: DatatableSelectConfig;
  filter?: DatatableFilterConfig<Row>;
  trackBy?: (index: number, row: Row) => unknown;
  rowStyle?: (row: Row, sortedRows: readonly Row[]) => StyleMap | undefined;
  rowActions?: readonly DatatableRowAction<Row>[];
  rowActionsStyle?: (row: Row) => StyleMap | undefined;
  /** More actions than this (default 1) fold into one menu. */
  combineActionsThreshold?: number;
  disableRowActionContextMenu?: boolean;
  headerIconButtons?: readonly DatatableHeaderIconButton[];
  csvExport?: boolean;
  csvExportSelected?: boolean;
  csvExportHintText?: string;
}

export interface DatatablePaginationConfig {
  /** The table cuts the page out of all rows; otherwise the rows it is given are the page. */
  internal?: boolean;
  defaultSize?: number;
  options?: readonly number[];
  /** Offer the row count as a page size. */
  showDataCount?: boolean;
  hidePageSize?: boolean;
}

export interface DatatableSortConfig {
  /** The table sorts the rows; otherwise it only reports the wish. */
  internal?: boolean;
  initial?: { column: string; direction: 'asc' | 'desc' };
}

export interface DatatableSearchConfig {
  /** The table narrows the rows; otherwise it only reports the text. */
  internal?: boolean;
  separators?: readonly string[];
  /** Bound both ways to the search box. */
  signal?: WritableSignal<string>;
  expand?: boolean;
}

export interface DatatableSelectConfig {
  /** The id property of both selections; wins over `single` and `multi`. */
  key?: string;
  single?: string;
  multi?: string;
  /** Marks the row whose id the page has put into the single selection; clicks select nothing. */
  highlightKey?: string;
  doHighlight?: boolean;
  doMultiHighlight?: boolean;
  /** Selected once, and sorted to the top. */
  initial?: readonly RowId[];
  initialHighlight?: RowId;
  disableSortInitialToTop?: boolean;
  canSelect?: () => boolean;
  /** While it says so, rows that leave the table stay selected, because what the user edits belongs to them. */
  outlastsRows?: () => boolean;
  hideHeaderCheckbox?: boolean;
  showInTitle?: boolean;
}

export interface DatatableHeaderIconButton {
  id?: string;
  icon?: string;
  svgIcon?: MaybeReactive<string>;
  onClick?: (event: MouseEvent) => void;
  hoverText?: MaybeReactive<string>;
  disabledHoverText?: MaybeReactive<string>;
  isDisabled?: () => boolean;
  doHide?: MaybeReactive<boolean>;
  badge?: number | string;
  color?: string;
  /** The place counted from the right end, where 0 is. */
  orderIndex?: number;
  /** Moves into the "More options" menu in a narrow window. */
  inMobileDropdown?: boolean;
}

export interface DatatableRowAction<Row> {
  label: string;
  matIcon?: string;
  svgIcon?: string;
  /** "primary" (the default), "accent", "warn", or amber for "warning" and "icon-warning". */
  color?: string;
  onClick: (row: Row) => void;
  doHide?: (row: Row) => boolean;
  doDisable?: (row: Row) => boolean;
  hoverText?: string | ((row: Row) => string | undefined);
  disabledHoverText?: string | ((row: Row) => string | undefined);
  testId?: string;
}

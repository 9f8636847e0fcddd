import type { Type } from '@angular/core';
import type { DatatableColumnComponent } from '../cells/column-component';

export type StyleMap = Record<string, string | number | null | undefined>;

type Text = string | null | undefined;

export const checkboxColumnKey = '#';
export const actionsColumnKey = 'rowActions';

export interface DatatableColumn<Row> {
  /**
   * The column's key and, without a `translator`, the property shown. "#" is always shown, and first. A key with
   * ".lmt" in it shows only while local times do, one with ".desktop" only in the desktop shell.
   */
  fieldName: string;
  /** What the stored settings remember of the column, so it must never change. Without ids nothing is stored. */
  columnId?: number;
  /** Defaults to the key in words. */
  headerName?: string;
  headerHoverText?: string;
  /** Not shown until the user asks for it. */
  hide?: boolean;
  hideInCompactMode?: boolean;
  sticky?: 'start' | 'startAfterCheckbox' | 'end';
  fixWidthInPx?: number;
  allowBreaks?: boolean;
  allowSpaces?: boolean;

  /** The value shown, and the fallback for sorting, searching and exporting. */
  translator?: (row: Row) => unknown;
  sortValue?: (row: Row) => unknown;
  disableSort?: boolean;
  sortStart?: 'asc' | 'desc';
  searchString?: (row: Row) => Text;
  disableStandardSearch?: boolean;
  csvHeader?: string;
  csvTranslator?: (row: Row) => unknown;
  disableCsvExport?: boolean;

  /** Cuts the text after this many characters. */
  trim?: number;
  /** Cuts the text at the column's width instead. */
  ellipsis?: boolean;
  /** Pads the value on the left to this many characters in compact mode. */
  compactModeSize?: number;
  /** Pads only the part before the decimal point. */
  compactModeFloatNumber?: boolean;
  normalModeSize?: number;

  cellHoverText?: (row: Row) => Text;
  /** Shown in the hover box, with the row as its `row` input. */
  cellHoverComponent?: (row: Row) => Type<unknown> | undefined;
  tooltipClass?: string;
  secondaryText?: (row: Row) => { text: string; style?: StyleMap } | null | undefined;
  isLoading?: (row: Row) => boolean;
  loadingProgress?: (row: Row) => number | null | undefined;
  icons?: readonly DatatableColumnIcon<Row>[];
  cellStyle?: (row: Row) => StyleMap | undefined;

  /** Takes the place of the row click. */
  onClick?: (row: Row) => void;
  toggle?: DatatableColumnToggle<Row>;
  editable?: (row: Row) => boolean;
  editDropdown?: (row: Row) => readonly unknown[];
  // A method, so that a page may name the type of its own drop-down values.
  onEditDropdown?(row: Row, value: unknown): void;
  onEdit?: (row: Row, text: string) => void;
  component?: DatatableColumnComponent<Row>;
}

export interface DatatableColumnIcon<Row> {
  matIcon: string;
  color?: string;
  hoverText?: (row: Row) => Text;
  onClick?: (row: Row, event: Event) => void;
  doHide?: (row: Row) => boolean;
  doDisable?: (row: Row) => boolean;
}

export interface DatatableColumnToggle<Row> {
  onToggle: (row: Row, isOn: boolean) => void;
  isDisabled?: (row: Row) => boolean;
  hoverText?: (row: Row) => Text;
  doHide?: (row: Row) => boolean;
}

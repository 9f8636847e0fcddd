import type { Type } from '@angular/core';

export interface CellEntry {
  /** Loaded on first use, so a table pays only for its own cells, and a cell may open dialogs that hold tables. */
  load: () => Promise<Type<unknown>>;
  /** The input that receives the table's compact flag. */
  compactInput?: string;
}

/** The components that a column can name. A column's `input` and `output` are typed from the class. */
export const cellRegistry = {
  DatatableCheckboxComponent: {
    load: async () => (await import('./checkbox/datatable-checkbox.component')).DatatableCheckboxComponent,
    compactInput: 'isCompactMode',
  },
} satisfies Record<string, CellEntry>;

export type CellName = keyof typeof cellRegistry;

/** A click on one of these cells also counts as a click on its row. */
export const componentsThatEmitOnClick: readonly string[] = [
  'DatatableBeltComponent',
  'DatatableDropOffComponent',
  'DatatableDropOffStringComponent',
  'DatatableCommandContentComponent',
  'DatatableMultiValuesContentComponent',
  'DatatableFirmwareComponent',
  'DatatableListWithActionsComponent',
];

/** The one cell that the body wires to the selection by itself. */
export const checkboxCellName = 'DatatableCheckboxComponent';

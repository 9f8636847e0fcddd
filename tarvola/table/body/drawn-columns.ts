/*
 * Turns the column configuration into the list that the body draws, with header texts, CSS classes
 * and click behaviour settled per column instead of per row. `drawnColumns` picks the columns by
 * display names, compact mode and screen width.
 */
import { checkboxCellName, componentsThatEmitOnClick } from '../cells/cell-registry';
import { columnsNamed, getHeaderId, headerNameOf } from '../config/column-values';
import { checkboxColumnKey, type DatatableColumn } from '../config/datatable-column';

/** What the body needs of a column for every row, worked out once. */
export interface DrawnColumn<Row> {
  definition: DatatableColumn<Row>;
  /** The position in the configuration. */
  index: number;
  headerId: string;
  headerName: string;
  isCheckbox: boolean;
  /**
   * True for plain cells and for the components listed as emitting; a click on any other cell does
   * not reach the row.
   */
  emitsOnClick: boolean;
  classes: Record<string, boolean | undefined>;
}

/**
 * Also takes the missing first column of an empty configuration, and answers false.
 */
export function isCheckboxColumn<Row>(column: DatatableColumn<Row> | undefined): boolean {
  return column?.component?.name === checkboxCellName;
}

export function drawnColumns<Row>(
  columns: readonly DatatableColumn<Row>[],
  displayColumns: readonly string[],
  isCompact: boolean,
  isNarrow: boolean,
): DrawnColumn<Row>[] {
  const shown = columnsNamed(displayColumns, columns).filter((column) => !(isCompact && column.hideInCompactMode));
  // A configured checkbox column leads even if `displayColumns` omits it: name and age become
  // checkbox, name and age. If it is already shown, it is not added twice.
  const leading = columnsNamed([checkboxColumnKey], columns).filter((column) => !shown.includes(column));
  return [...leading, ...shown].map((definition) => {
    const cellName: string | undefined = definition.component?.name;
    // Narrow screens pin no column, so all three sticky classes are off there.
    const sticky = isNarrow ? undefined : definition.sticky;
    const isCheckbox = isCheckboxColumn(definition);
    return {
      definition,
      index: columns.indexOf(definition),
      headerId: getHeaderId(definition.fieldName),
      headerName: headerNameOf(definition),
      isCheckbox,
      emitsOnClick: !cellName || componentsThatEmitOnClick.includes(cellName),
      classes: {
        checkbox: isCheckbox,
        'sticky-start': sticky === 'start',
        'sticky-after-checkbox': sticky === 'startAfterCheckbox',
        'sticky-end': sticky === 'end',
        'member-chips': cellName === 'MemberChipsCellComponent',
        'keep-breaks': definition.allowBreaks,
        'keep-spaces': definition.allowSpaces,
        ellipsis: definition.ellipsis,
        pressable: !cellName && definition.onClick !== undefined,
      },
    };
  });
}

/*
 * Builds the text of a CSV export, with each cell prepared for the chosen separator. The heading
 * ends without a line break, so lines can be appended to it portion by portion, and no rows add
 * nothing.
 */
import { csvCell } from '#web/shared/export/csv-cell';
import { headerNameOf, plainValue } from '../config/column-values';
import type { DatatableColumn } from '../config/datatable-column';

export function csvHeader<Row>(columns: readonly DatatableColumn<Row>[], separator: string): string {
  return columns.map((column) => csvCell(column.csvHeader ?? headerNameOf(column), separator)).join(separator);
}

/** The lines of the rows, each on a new line after what stands before it. */
export function csvLines<Row>(
  rows: readonly Row[],
  columns: readonly DatatableColumn<Row>[],
  separator: string,
): string {
  // A `csvTranslator` decides alone: even if it returns null, the plain value does not step in.
  const cellOf = (row: Row, column: DatatableColumn<Row>) =>
    csvCell(column.csvTranslator ? column.csvTranslator(row) : plainValue(row, column), separator);
  return rows.map((row) => `\n${columns.map((column) => cellOf(row, column)).join(separator)}`).join('');
}

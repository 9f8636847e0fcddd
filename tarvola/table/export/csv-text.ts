import { csvCell } from '#web/shared/export/csv-cell';
import { headerNameOf, plainValue } from '../config/column-values';
import type { DatatableColumn } from '../config/datatable-column';

const linesPerPiece = 2000;

/** The CSV text in pieces, because a whole export can be longer than a string may be. */
export function* csvPieces<Row>(
  rows: readonly Row[],
  columns: readonly DatatableColumn<Row>[],
  separator: string,
): Generator<string> {
  yield columns.map((column) => csvCell(column.csvHeader ?? headerNameOf(column), separator)).join(separator);

  const lineOf = (row: Row) =>
    columns
      .map((column) => csvCell(column.csvTranslator ? column.csvTranslator(row) : plainValue(row, column), separator))
      .join(separator);
  for (let start = 0; start < rows.length; start += linesPerPiece) {
    yield `\n${rows
      .slice(start, start + linesPerPiece)
      .map(lineOf)
      .join('\n')}`;
  }
}

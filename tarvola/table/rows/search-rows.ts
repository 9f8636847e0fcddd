import { plainValue } from '../config/column-values';
import type { DatatableColumn } from '../config/datatable-column';

/** The rows in which some searchable column contains some term of the text, as every text contains an empty one. */
export function searchRows<Row>(
  rows: readonly Row[],
  text: string,
  columns: readonly DatatableColumn<Row>[],
  separators: readonly string[] = [','],
): readonly Row[] {
  const terms = separators
    .reduce((pieces, separator) => pieces.flatMap((piece) => piece.split(separator)), [text])
    .map((piece) => piece.trim().toLowerCase());
  const searched = columns.filter((column) => !column.disableStandardSearch);
  return rows.filter((row) =>
    searched.some((column) => {
      const value = column.searchString ? column.searchString(row) : plainValue(row, column);
      const cellText = String(value ?? '').toLowerCase();
      return terms.some((term) => cellText.includes(term));
    }),
  );
}

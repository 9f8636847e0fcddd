import { recordTexts } from '#web/shared/format/record-texts';
import { memberOf } from '#web/shared/objects/member-of';
import type { DatatableColumn } from './datatable-column';

const noBreakSpace = '\u00a0';

export function headerNameOf<Row>(column: DatatableColumn<Row>): string {
  return column.headerName ?? recordTexts.headerName(column.fieldName);
}

/** The id by which the guided tours find a header cell. */
export function getHeaderId(fieldName: string): string {
  return `table-header-${fieldName.replace(/[^\w-]/g, '')}`;
}

/** The definitions of the given keys, in the keys' order. */
export function columnsNamed<Row>(
  keys: readonly string[],
  columns: readonly DatatableColumn<Row>[],
): DatatableColumn<Row>[] {
  return keys.flatMap((key) => columns.find((column) => column.fieldName === key) ?? []);
}

/** The cell's value before it is padded or cut. */
export function plainValue<Row>(row: Row, column: DatatableColumn<Row>): unknown {
  return column.translator ? column.translator(row) : memberOf(row, column.fieldName);
}

/** The text that a plain cell shows. */
export function datatableValue<Row>(row: Row, column: DatatableColumn<Row>, isCompact: boolean): string {
  const text = paddedValue(row, column, isCompact);
  return column.trim && !column.ellipsis ? recordTexts.trimString(text, column.trim) : text;
}

/** The text of the hover box, or the empty text for a cell that needs none. */
export function datatableTooltip<Row>(row: Row, column: DatatableColumn<Row>): string {
  if (column.cellHoverText) return column.cellHoverText(row) ?? '';
  if ((!column.trim && !column.ellipsis) || plainValue(row, column) == null) return '';
  const text = paddedValue(row, column, false);
  return text.length > (column.trim ?? 0) ? text : '';
}

function paddedValue<Row>(row: Row, column: DatatableColumn<Row>, isCompact: boolean): string {
  const text = String(plainValue(row, column) ?? '');
  const size = isCompact ? column.compactModeSize : column.normalModeSize;
  if (!size) return text;
  const point = isCompact && column.compactModeFloatNumber ? text.indexOf('.') : -1;
  const fractionLength = point < 0 ? 0 : text.length - point;
  return text.padStart(size + fractionLength, noBreakSpace);
}

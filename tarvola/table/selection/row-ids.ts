/*
 * Reads row ids through the property names in a table's `select` record; values other than numbers
 * and strings count as no id.
 */
import { memberOf } from '#web/shared/objects/member-of';
import type { DatatableSelectConfig } from '../config/datatable-config';
import type { RowId } from './table-selection.service';

export function rowId(row: unknown, property: string | undefined): RowId | undefined {
  const id = property ? memberOf(row, property) : undefined;
  return typeof id === 'number' || typeof id === 'string' ? id : undefined;
}

export function getMultiSelectedId(row: unknown, select: DatatableSelectConfig | undefined): RowId | undefined {
  // `key` takes precedence over `multi`.
  return rowId(row, select?.key ?? select?.multi);
}

/**
 * Rows without an id are left out, so positions in the result need not match those in `rows`.
 */
export function getMultiSelectedIds(rows: readonly unknown[], select: DatatableSelectConfig | undefined): RowId[] {
  return rows.map((row) => getMultiSelectedId(row, select)).filter((id) => id !== undefined);
}

/*
 * Sorts table rows by one column without changing the given array. Each value is first reduced to
 * text or a number, with everything unusable as empty text, and `compare` then orders these keys.
 */
import type { Sort } from '@angular/material/sort';
import { memberOf } from '#web/shared/objects/member-of';
import type { DatatableColumn } from '../config/datatable-column';

type SortKey = string | number;

/**
 * Compares runs of digits by value, so 9 comes before 10, and ignores case and accents.
 */
export const rowCollator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** A stable sort in both directions. Empty values are the smallest. */
export function sortRows<Row>(
  rows: readonly Row[],
  sort: Sort | undefined,
  columns: readonly DatatableColumn<Row>[],
): readonly Row[] {
  // Without an active column and direction, the same array comes back, not a copy.
  if (!sort?.active || !sort.direction) return rows;
  const column = columns.find(({ fieldName }) => fieldName === sort.active);
  const sign = sort.direction === 'asc' ? 1 : -1;
  // Each key is worked out once per row, not once per comparison. A null or undefined result
  // passes on to the next source.
  return rows
    .map((row) => ({
      row,
      key: sortKey(column?.sortValue?.(row) ?? column?.translator?.(row) ?? memberOf(row, sort.active)),
    }))
    .sort((first, second) => sign * compare(first.key, second.key))
    .map(({ row }) => row);
}

function sortKey(value: unknown): SortKey {
  if (typeof value === 'string') return value;
  // `NaN` counts as empty, since comparing with it would give no usable order.
  if (typeof value === 'number') return Number.isNaN(value) ? '' : value;
  if (typeof value === 'boolean') return String(value);
  return value instanceof Date && !Number.isNaN(value.getTime()) ? value.toISOString() : '';
}

function compare(first: SortKey, second: SortKey): number {
  if (first === second) return 0;
  // Two empty keys have already met as equal above. Descending order flips the sign, which puts
  // the empty ones last.
  if (first === '') return -1;
  if (second === '') return 1;
  // Numbers are subtracted because the collator would misjudge signs and decimals: it reads 3.25
  // as larger than 3.5, since 25 is more than 5.
  if (typeof first === 'number' && typeof second === 'number') return first - second;
  return rowCollator.compare(String(first), String(second));
}

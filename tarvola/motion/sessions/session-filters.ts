/*
 * Builds filters for tables of recordings: one by collar numbers typed as text, one by a least
 * duration in milliseconds.
 */
import type { DatatableFilter } from '#web/table/filters/datatable-filter';
import { day, durationOf, hour, minute } from '../time/time-span';

interface Recording {
  collarId: number;
  startDate: string;
  endDate: string;
}

function collarIdsIn(text: string): number[] | undefined {
  // Blanks, commas and semicolons separate the numbers. "12, 7;x" gives [12, 7], as NaN and 0 are
  // dropped. Without any usable number the result is undefined, since an empty list would match no
  // row.
  const ids = text
    .split(/[\s,;]+/)
    .map(Number)
    .filter(Boolean);
  return ids.length > 0 ? ids : undefined;
}

export function collarIdFilter<Row extends Recording>(title: string): DatatableFilter<Row> {
  return { type: 'input', title, options: collarIdsIn, filter: (row, ids: number[]) => ids.includes(row.collarId) };
}

export function minDurationFilter<Row extends Recording>(defaultValue: number): DatatableFilter<Row> {
  const units = [
    { label: 'Minutes', factor: minute },
    { label: 'Hours', factor: hour },
    { label: 'Days', factor: day },
  ];
  return {
    type: 'integer',
    title: 'Min Duration',
    defaultValue,
    options: { min: 0, units },
    filter: (row, least) => durationOf(row) >= least,
  };
}

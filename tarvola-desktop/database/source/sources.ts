import type { RowClass } from '../schema/row-class';
import type { DataSource } from './data-source';

/** The open databases. Only `LibService` changes them. */
export const sources: { sqlite?: DataSource; main?: DataSource } = {};

/** The SQLite file for the classes that live only there; the main store for all others. */
export function sourceOf(rowClass?: RowClass): DataSource {
  const source = rowClass?.isSqliteOnly?.() ? sources.sqlite : sources.main;
  if (!source) {
    throw new Error('the database is not open');
  }
  return source;
}

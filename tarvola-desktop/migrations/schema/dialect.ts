import type { Table } from './table';

export type DatabaseKind = 'sqlite' | 'postgres';

/** One change to an existing table. */
export interface Alteration {
  before: Table;
  after: Table;
  /** A column that keeps its place and values under another name. */
  renamed?: { from: string; to: string };
}

/** How one kind of database is told to change its schema. */
export interface Dialect {
  kind: DatabaseKind;
  /** The statement that creates the bare table; its indexes are separate statements. */
  createTable(table: Table): string;
  alter(alteration: Alteration): string[];
  /** Takes an alteration back; it is given the other way round, with the earlier shape as `after`. */
  restore(alteration: Alteration): string[];
}

import type { Columns } from './column';

export interface ForeignKey {
  column: string;
  references: { table: string; column: string };
  /** Deletes and updates of the referenced row carry over; otherwise they are refused. */
  cascade?: boolean;
}

/**
 * A table at one point of the schema's history. Constraints and indexes are keyed by their names, which are part of the
 * stored schema and therefore written out. `PK_`, `FK_`, `REL_` and `IDX_` names are 30 characters long: the prefix,
 * then the SHA-1 of the table name and the sorted column names, joined by underscores.
 */
export interface Table {
  name: string;
  /** Only PostgreSQL stores the key's name. */
  primaryKey: { name: string; columns: readonly string[] };
  columns: Columns;
  unique?: Readonly<Record<string, string>>;
  foreignKeys?: Readonly<Record<string, ForeignKey>>;
  indexes?: Readonly<Record<string, readonly string[]>>;
}

export const primaryKey = (name: string, ...columns: string[]): Table['primaryKey'] => ({ name, columns });

export const foreignKey = (column: string, table: string, referencedColumn = 'id'): ForeignKey => ({
  column,
  references: { table, column: referencedColumn },
});

/** The entries of `record` whose keys `other` does not have. */
export function missingFrom<Value>(
  other: object = {},
  record: Readonly<Record<string, Value>> = {},
): [string, Value][] {
  return Object.entries(record).filter(([key]) => !(key in other));
}

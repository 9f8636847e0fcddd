/** In SQLite's words; PostgreSQL calls `varchar` "character varying" and `blob` "bytea". */
export type ColumnType = 'varchar' | 'text' | 'integer' | 'bigint' | 'boolean' | 'real' | 'double precision' | 'blob';

export interface Column {
  type: ColumnType;
  notNull?: boolean;
  /** Only for a table's single key column. */
  autoNumbered?: boolean;
  defaultValue?: number;
}

/** Columns by name, in the order in which the table holds them. */
export type Columns = Readonly<Record<string, Column>>;

export const varchar: Column = { type: 'varchar' };
export const text: Column = { type: 'text' };
export const integer: Column = { type: 'integer' };
export const bigint: Column = { type: 'bigint' };
export const boolean: Column = { type: 'boolean' };
export const real: Column = { type: 'real' };
export const double: Column = { type: 'double precision' };
export const blob: Column = { type: 'blob' };
export const serial: Column = { type: 'integer', notNull: true, autoNumbered: true };

export const required = (column: Column): Column => ({ ...column, notNull: true });

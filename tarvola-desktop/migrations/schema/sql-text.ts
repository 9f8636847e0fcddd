/*
 * Builds SQL text for names, indexes, drops and constraints, without running anything. The longer
 * builders put names through `quote`, which keeps mixed-case names such as startDate intact in
 * PostgreSQL, where unquoted names are folded to lower case.
 */
import type { ForeignKey, Table } from './table';

// The pieces of SQL that read the same in both kinds of database. Every name comes from a table definition in this folder.

export const quote = (name: string): string => `"${name}"`;

export const quoteAll = (names: readonly string[]): string => names.map(quote).join(', ');

export const dropTableSql = (name: string): string => `DROP TABLE ${quote(name)}`;

export const dropIndexSql = (name: string): string => `DROP INDEX ${quote(name)}`;

export const createIndexSql = (name: string, table: string, columns: readonly string[]): string =>
  `CREATE INDEX ${quote(name)} ON ${quote(table)} (${quoteAll(columns)})`;

export const createIndexesSql = ({ name: table, indexes = {} }: Table): string[] =>
  Object.entries(indexes).map(([name, columns]) => createIndexSql(name, table, columns));

/**
 * A table without indexes gives an empty list. Otherwise the statements follow the order of the
 * record, and callers reverse them where they need to.
 */
export const dropIndexesSql = ({ indexes = {} }: Table): string[] => Object.keys(indexes).map(dropIndexSql);

export function foreignKeyClause(name: string, { column, references, cascade }: ForeignKey): string {
  // One flag decides both clauses, so a key cannot cascade deletes while refusing updates.
  const rule = cascade ? 'CASCADE' : 'NO ACTION';
  const target = `${quote(references.table)} (${quote(references.column)})`;
  return `CONSTRAINT ${quote(name)} FOREIGN KEY (${quote(column)}) REFERENCES ${target} ON DELETE ${rule} ON UPDATE ${rule}`;
}

export function constraintClauses({ unique = {}, foreignKeys = {} }: Table): string[] {
  return [
    ...Object.entries(unique).map(([name, column]) => `CONSTRAINT ${quote(name)} UNIQUE (${quote(column)})`),
    ...Object.entries(foreignKeys).map(([name, key]) => foreignKeyClause(name, key)),
  ];
}

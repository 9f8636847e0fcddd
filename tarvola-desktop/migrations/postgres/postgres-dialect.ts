import type { Column, ColumnType } from '../schema/column';
import type { Alteration, Dialect } from '../schema/dialect';
import { constraintClauses, foreignKeyClause, quote, quoteAll } from '../schema/sql-text';
import { missingFrom } from '../schema/table';

const ownTypeNames: Partial<Record<ColumnType, string>> = { varchar: 'character varying', blob: 'bytea' };

/** PostgreSQL alters a table in place, with one statement for each difference between the two shapes. */
export const postgresDialect: Dialect = {
  kind: 'postgres',

  createTable(table) {
    const clauses = [
      ...Object.entries(table.columns).map(([name, column]) => columnClause(name, column)),
      ...constraintClauses(table),
      `CONSTRAINT ${quote(table.primaryKey.name)} PRIMARY KEY (${quoteAll(table.primaryKey.columns)})`,
    ];
    return `CREATE TABLE ${quote(table.name)} (${clauses.join(', ')})`;
  },

  alter: (alteration) => alterTable(alteration, (column) => column),

  // A column that comes back has no values for the rows that exist, so it has to accept NULL.
  restore: (alteration) => alterTable(alteration, (column) => ({ ...column, notNull: false })),
};

function alterTable({ before, after, renamed }: Alteration, asAdded: (column: Column) => Column): string[] {
  const drop = (name: string) => `DROP COLUMN ${quote(name)}`;
  const add = (name: string, column: Column) => `ADD ${columnClause(name, column)}`;
  const retyped = Object.entries(after.columns).filter(
    ([name, { type }]) => name in before.columns && before.columns[name].type !== type,
  );

  const actions = renamed
    ? [`RENAME COLUMN ${quote(renamed.from)} TO ${quote(renamed.to)}`]
    : [
        ...missingFrom(after.foreignKeys, before.foreignKeys).map(([name]) => `DROP CONSTRAINT ${quote(name)}`),
        ...missingFrom(after.columns, before.columns).map(([name]) => drop(name)),
        // The old values are not converted: the column starts again, empty.
        ...retyped.flatMap(([name, column]) => [drop(name), add(name, column)]),
        ...missingFrom(before.columns, after.columns).map(([name, column]) => add(name, asAdded(column))),
        ...missingFrom(before.foreignKeys, after.foreignKeys).map(
          ([name, key]) => `ADD ${foreignKeyClause(name, key)}`,
        ),
      ];
  return actions.map((action) => `ALTER TABLE ${quote(before.name)} ${action}`);
}

function columnClause(name: string, { type, notNull, autoNumbered, defaultValue }: Column): string {
  const words = [
    quote(name),
    autoNumbered ? 'SERIAL' : (ownTypeNames[type] ?? type),
    notNull && 'NOT NULL',
    defaultValue !== undefined && `DEFAULT '${defaultValue}'`,
  ];
  return words.filter(Boolean).join(' ');
}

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
  const alter = (action: string) => `ALTER TABLE ${quote(before.name)} ${action}`;
  // What a view of somebody's own still reads cannot be dropped. It stays for that view, and gives up its name.
  const drop = (name: string) => `
DO $$ BEGIN
  ${alter(`DROP COLUMN ${quote(name)}`)};
EXCEPTION WHEN dependent_objects_still_exist THEN
  ${alter(`ALTER ${quote(name)} DROP NOT NULL`)};
  ${alter(`RENAME ${quote(name)} TO ${quote(`${name} (former)`)}`)};
END $$`;
  const add = (name: string, column: Column) => alter(`ADD ${columnClause(name, column)}`);
  const retyped = Object.entries(after.columns).filter(
    ([name, { type }]) => name in before.columns && before.columns[name].type !== type,
  );

  return renamed
    ? [alter(`RENAME COLUMN ${quote(renamed.from)} TO ${quote(renamed.to)}`)]
    : [
        ...missingFrom(after.foreignKeys, before.foreignKeys).map(([name]) => alter(`DROP CONSTRAINT ${quote(name)}`)),
        ...missingFrom(after.columns, before.columns).map(([name]) => drop(name)),
        // The old values are not converted: the column starts again, empty.
        ...retyped.flatMap(([name, column]) => [drop(name), add(name, column)]),
        ...missingFrom(before.columns, after.columns).map(([name, column]) => add(name, asAdded(column))),
        ...missingFrom(before.foreignKeys, after.foreignKeys).map(([name, key]) =>
          alter(`ADD ${foreignKeyClause(name, key)}`),
        ),
      ];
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

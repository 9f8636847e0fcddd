import type { Column } from '../schema/column';
import type { Alteration, Dialect } from '../schema/dialect';
import { constraintClauses, createIndexesSql, dropIndexesSql, dropTableSql, quote, quoteAll } from '../schema/sql-text';
import type { Table } from '../schema/table';

/**
 * SQLite cannot change a column or a constraint in place, so every alteration rebuilds the table through a temporary
 * copy. The runner keeps foreign keys unenforced meanwhile: dropping the old table would otherwise cascade or fail.
 */
export const sqliteDialect: Dialect = {
  kind: 'sqlite',
  createTable,

  alter(alteration) {
    const { before, after } = alteration;
    const temporary = `temporary_${before.name}`;
    return [
      ...dropIndexesSql(before),
      createTable({ ...after, name: temporary }),
      copyRows(alteration, before.name, temporary),
      dropTableSql(before.name),
      renameTable(temporary, after.name),
      ...createIndexesSql(after),
    ];
  },

  restore(alteration) {
    const { before, after } = alteration;
    const temporary = `temporary_${before.name}`;
    return [
      ...dropIndexesSql(before).toReversed(),
      // Without the legacy behaviour, the foreign keys of other tables would follow the table to its temporary name.
      'PRAGMA legacy_alter_table = ON',
      renameTable(before.name, temporary),
      'PRAGMA legacy_alter_table = OFF',
      createTable(after),
      copyRows(alteration, temporary, after.name),
      dropTableSql(temporary),
      ...createIndexesSql(after).toReversed(),
    ];
  },
};

function createTable(table: Table): string {
  const key = table.primaryKey.columns;
  const hasSingleKey = key.length === 1;
  const clauses = [
    ...Object.entries(table.columns).map(([name, column]) =>
      columnClause(name, column, hasSingleKey && name === key[0]),
    ),
    ...constraintClauses(table),
    ...(hasSingleKey ? [] : [`PRIMARY KEY (${quoteAll(key)})`]),
  ];
  return `CREATE TABLE ${quote(table.name)} (${clauses.join(', ')})`;
}

function columnClause(name: string, { type, notNull, autoNumbered, defaultValue }: Column, isKey: boolean): string {
  const words = [
    quote(name),
    type,
    isKey && 'PRIMARY KEY',
    autoNumbered && 'AUTOINCREMENT',
    notNull && 'NOT NULL',
    defaultValue !== undefined && `DEFAULT (${defaultValue})`,
  ];
  return words.filter(Boolean).join(' ');
}

/** Carries the columns that both shapes have; the others start out NULL or are left behind. */
function copyRows({ before, after, renamed }: Alteration, source: string, target: string): string {
  const formerName = (name: string) => (name === renamed?.to ? renamed.from : name);
  const carried = Object.keys(after.columns).filter((name) => formerName(name) in before.columns);
  return `INSERT INTO ${quote(target)} (${quoteAll(carried)}) SELECT ${quoteAll(carried.map(formerName))} FROM ${quote(source)}`;
}

function renameTable(from: string, to: string): string {
  return `ALTER TABLE ${quote(from)} RENAME TO ${quote(to)}`;
}

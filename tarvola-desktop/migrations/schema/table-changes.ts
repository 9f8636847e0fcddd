/*
 * Builds the changes that migration steps are composed of. A change updates the shared schema map
 * while it builds its SQL for both directions, and the dialect writes the SQL wherever an existing
 * table gets a new shape. Changes must therefore be called in the order in which the database will
 * run them, because a later one starts from the shape that the earlier ones left. Table objects
 * are copied rather than modified, so the earlier shape stays usable for the way back.
 */
import { keepingViews } from '../postgres/keep-views';
import { type Change, inOrder, type Schema } from './change';
import type { Columns } from './column';
import type { Alteration, Dialect } from './dialect';
import { createIndexesSql, createIndexSql, dropIndexesSql, dropIndexSql, dropTableSql, quote } from './sql-text';
import type { Table } from './table';

/** Foreign keys are added once all the tables exist, so the tables may refer to each other in any order. */
export const createTables = (...tables: Table[]): Change =>
  inOrder(
    ...tables.map(createBareTable),
    ...tables.flatMap(({ name, foreignKeys }) => (foreignKeys ? [addForeignKeys(name, foreignKeys)] : [])),
  );

/** Taking this back gives an empty table without foreign keys. */
export const dropTable =
  (name: string): Change =>
  (schema, dialect) => {
    // Looked up before the entry is deleted: the way back needs the shape, and an unknown name has
    // to throw.
    const table = withoutForeignKeys(tableNamed(schema, name));
    schema.delete(name);
    return { up: [dropTableSql(name)], down: tableWithIndexes(table, dialect) };
  };

/** The columns go after the last one. */
export const addColumns = (table: string, added: Columns): Change =>
  alterTable(table, ({ columns }) => ({ columns: { ...columns, ...added } }));

export const dropColumns = (table: string, ...names: string[]): Change =>
  alterTable(table, (before) => {
    // The filter below would pass over an unknown name in silence.
    requireColumns(before, names);
    return { columns: Object.fromEntries(Object.entries(before.columns).filter(([name]) => !names.includes(name))) };
  });

/** SQLite keeps the columns' places and values; PostgreSQL keeps neither. */
export const retypeColumns = (table: string, retyped: Columns): Change =>
  alterTable(table, (before) => {
    // Spreading an unknown name would add a column instead of retyping one.
    requireColumns(before, Object.keys(retyped));
    return { columns: { ...before.columns, ...retyped } };
  });

/** For types that hold all the values of the earlier ones, which stay in both kinds of database. */
export const widenColumns =
  (table: string, widened: Columns): Change =>
  (schema, dialect) => {
    // Read before `retypeColumns` replaces the entry. Afterwards the map holds the new types, and
    // the way back would change nothing.
    const { columns } = tableNamed(schema, table);
    const statements = retypeColumns(table, widened)(schema, dialect);
    // For PostgreSQL only the update of the map is wanted from `retypeColumns`; its statements are
    // discarded, because they would not keep the values.
    if (dialect.kind === 'sqlite') return statements;
    const setTypes = (types: Columns) => {
      const names = Object.keys(widened);
      const actions = names.map((name) => `ALTER COLUMN ${quote(name)} TYPE ${types[name].type}`);
      return [keepingViews(table, names, `ALTER TABLE ${quote(table)} ${actions.join(', ')}`)];
    };
    return { up: setTypes(widened), down: setTypes(columns) };
  };

/**
 * Mapping the entries keeps the column in its place. The `from` and `to` pair tells the dialect
 * where the values come from; without it, the new name would look like an added column.
 */
export const renameColumn = (table: string, from: string, to: string): Change =>
  alterTable(
    table,
    (before) => {
      requireColumns(before, [from]);
      const columns = Object.entries(before.columns).map(([name, column]) => [name === from ? to : name, column]);
      return { columns: Object.fromEntries(columns) };
    },
    { from, to },
  );

export const addForeignKeys = (table: string, added: Table['foreignKeys']): Change =>
  alterTable(table, ({ foreignKeys }) => ({ foreignKeys: { ...foreignKeys, ...added } }));

export const dropForeignKeys = (table: string): Change => alterTable(table, withoutForeignKeys);

export const createIndex =
  (name: string, table: string, columns: string[], { mayBeGone = false } = {}): Change =>
  (schema) => {
    const before = tableNamed(schema, table);
    // Recorded in the map so that a later SQLite rebuild of the table creates the index again.
    schema.set(table, { ...before, indexes: { ...before.indexes, [name]: columns } });
    return {
      up: [createIndexSql(name, table, columns)],
      down: [mayBeGone ? `DROP INDEX IF EXISTS ${quote(name)}` : dropIndexSql(name)],
    };
  };

function createBareTable(table: Table): Change {
  return (schema, dialect) => {
    // The map must show what the database holds at this point, so the foreign keys stay out until
    // `addForeignKeys` adds them.
    const bare = withoutForeignKeys(table);
    schema.set(bare.name, bare);
    return {
      up: tableWithIndexes(bare, dialect),
      down: [...dropIndexesSql(bare).toReversed(), dropTableSql(bare.name)],
    };
  };
}

/**
 * `edit` returns just the properties that change. For the way back the two shapes trade places and
 * a rename is turned round: a to b going up is handed to `restore` as b to a.
 */
function alterTable(name: string, edit: (before: Table) => Partial<Table>, renamed?: Alteration['renamed']): Change {
  return (schema, dialect) => {
    const before = tableNamed(schema, name);
    const after = { ...before, ...edit(before) };
    schema.set(name, after);
    return {
      up: dialect.alter({ before, after, renamed }),
      down: dialect.restore({
        before: after,
        after: before,
        renamed: renamed && { from: renamed.to, to: renamed.from },
      }),
    };
  };
}

function tableWithIndexes(table: Table, dialect: Dialect): string[] {
  return [dialect.createTable(table), ...createIndexesSql(table)];
}

function withoutForeignKeys(table: Table): Table {
  return { ...table, foreignKeys: {} };
}

function tableNamed(schema: Schema, name: string): Table {
  const table = schema.get(name);
  if (!table) {
    throw new Error(`There is no table ${name} at this point of the series`);
  }
  return table;
}

function requireColumns(table: Table, names: string[]): void {
  const unknown = names.find((name) => !(name in table.columns));
  if (unknown) {
    throw new Error(`There is no column ${table.name}.${unknown} at this point of the series`);
  }
}

/*
 * Reads the schema of a live SQLite or PostgreSQL test database into one plain shape that does not
 * depend on the kind. The function for each kind runs its catalogue queries once and returns a
 * lookup, which picks one table's columns and definition lines out of those results. The entry
 * point then calls that lookup for each table name.
 */
import { tableNames } from '../runner';
import type { TestDatabase } from './test-database';

export interface StoredColumn {
  name: string;
  type: string;
}

/** A table as the database itself reports it. */
export interface StoredTable {
  columns: StoredColumn[];
  /** One line for each column, constraint and index, in the database's own words. */
  definition: string[];
}

export type StoredSchema = Record<string, StoredTable>;

/** Every table but the record of run steps, in alphabetical order. */
export async function storedSchema(database: TestDatabase): Promise<StoredSchema> {
  const names = await tableNames(database.kysely, database.kind);
  const tables = await (database.kind === 'sqlite' ? sqliteTables : postgresTables)(database);
  const ownNames = names.filter((name) => name !== 'migrations').toSorted();
  return Object.fromEntries(ownNames.map((name) => [name, tables(name)]));
}

type Owned<Part> = Part & { owner: string };
type Line = Owned<{ line: string }>;

/**
 * Keeps the order of the query, so the ORDER BY in each statement decides the order of columns and
 * lines.
 */
const of = <Part>(table: string, parts: Owned<Part>[]) => parts.filter(({ owner }) => owner === table);

async function sqliteTables(database: TestDatabase): Promise<(name: string) => StoredTable> {
  const columns = await database.query<Owned<StoredColumn>>(`
    select m.name as owner, c.name, lower(c.type) as type
    from sqlite_master m, pragma_table_info(m.name) c where m.type = 'table' order by c.cid`);
  // Descending type puts a table before its indexes, which the lookup relies on when it takes the
  // first line as the CREATE TABLE statement. Indexes that SQLite makes by itself have no sql and
  // drop out.
  const statements = await database.query<Line>(`
    select tbl_name as owner, sql as line from sqlite_master where sql is not null order by type desc, name`);

  return (name) => {
    const [table, ...indexes] = of(name, statements).map(({ line }) => line);
    // Takes the text between the outer brackets and splits it at commas outside inner ones: "a"
    // integer, UNIQUE ("b", "c") gives two clauses, not three.
    const clauses = table.slice(table.indexOf('(') + 1, -1).split(/, (?![^(]*\))/);
    return { columns: of(name, columns), definition: [...clauses, ...indexes] };
  };
}

async function postgresTables(database: TestDatabase): Promise<(name: string) => StoredTable> {
  const columns = await database.query<Owned<StoredColumn> & Line>(`
    select table_name as owner, column_name as name, data_type as type,
      concat_ws(' ', '"' || column_name || '"', data_type,
        case when is_nullable = 'NO' then 'NOT NULL' end, 'DEFAULT ' || column_default) as line
    from information_schema.columns where table_schema = 'public' order by ordinal_position`);
  // Unique indexes are left out of the second half, because those behind primary keys and unique
  // constraints would repeat the constraint's line.
  const constraintsAndIndexes = await database.query<Line>(`
    select conrelid::regclass::text as owner, 'CONSTRAINT "' || conname || '" ' || pg_get_constraintdef(oid) as line
    from pg_constraint where connamespace = 'public'::regnamespace and contype in ('p', 'u', 'f')
    union all
    select tablename::text, indexdef from pg_indexes where schemaname = 'public' and indexdef not like 'CREATE UNIQUE%'
    order by line`);

  return (name) => ({
    columns: of(name, columns),
    definition: of(name, [...columns, ...constraintsAndIndexes]).map(({ line }) => line),
  });
}

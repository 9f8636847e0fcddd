import type { Database } from 'better-sqlite3';
import { CompiledQuery } from 'kysely';
import { fieldOf, type RowClass, setField } from '../../schema/row-class';
import { type ColumnDescription, type TableDescription, tableOf, toStored } from '../../schema/table';
import type { DataSource } from '../../source/data-source';

/** Writes one slice of rows, all or nothing, and tells how many it has written. */
export type SliceWriter = (rows: readonly object[]) => Promise<number>;

export const POSTGRES_PARAMETER_LIMIT = 65_535;

/**
 * Bulk inserts are the hot path of every download, so their text is put together here from the table's description
 * instead of through the statement builder. Without columns to overwrite, a stored row wins over the new one.
 */
export function sliceWriter(source: DataSource, rowClass: RowClass, overwrite: readonly string[]): SliceWriter {
  const table = tableOf(rowClass);
  const guards = rowClass.guardedColumns?.() ?? [];
  const assignments = overwrite.map((name) => {
    const column = quote(table.column(name).name);
    const guard = guards.find(({ columns }) => columns.includes(name));
    return guard
      ? `${column} = case when ${guard.condition} then excluded.${column} else ${quote(table.name)}.${column} end`
      : `${column} = excluded.${column}`;
  });
  const conflict = overwrite.length
    ? `on conflict (${table.primaryKeys.map(quote).join()}) do update set ${assignments.join()}`
    : 'on conflict do nothing';
  const columns = table.columns.map(({ name }) => quote(name)).join();
  const statement = (values: string) => `insert into ${quote(table.name)} (${columns}) values ${values} ${conflict}`;
  return source.native
    ? sqliteWriter(source, source.native, table, statement)
    : postgresWriter(source, table, statement, overwrite.length > 0);
}

function sqliteWriter(
  source: DataSource,
  native: Database,
  { columns }: TableDescription,
  statement: (values: string) => string,
): SliceWriter {
  const insert = native.prepare(statement(`(${columns.map(() => '?').join()})`));
  const generated = columns.find((column) => column.generated)?.name;
  return (rows) =>
    source.transaction(async () => {
      let written = 0;
      const values: unknown[] = columns.map(() => null);
      for (const row of rows) {
        for (let index = 0; index < columns.length; index++) values[index] = storedValue(row, columns[index]);
        const { changes, lastInsertRowid } = insert.run(values);
        written += changes;
        if (generated && changes > 0 && fieldOf(row, generated) == null) {
          setField(row, generated, Number(lastInsertRowid));
        }
      }
      return written;
    });
}

function postgresWriter(
  source: DataSource,
  table: TableDescription,
  statement: (values: string) => string,
  isUpsert: boolean,
): SliceWriter {
  const generated = table.columns.find((column) => column.generated)?.name;
  const send: SliceWriter = async (rows) => {
    const parameters: unknown[] = [];
    const placeholder = (row: object, column: ColumnDescription) => {
      const value = storedValue(row, column);
      return value === null ? (column.generated ? 'default' : 'null') : `$${parameters.push(value)}`;
    };
    const values = rows.map((row) => `(${table.columns.map((column) => placeholder(row, column)).join()})`).join();
    const text = statement(values) + (generated ? ` returning ${quote(generated)} as id` : '');
    const result = await source.db.executeQuery<{ id: number }>(CompiledQuery.raw(text, parameters));
    if (generated) {
      assignGenerated(rows, generated, result.rows);
    }
    return Number(result.numAffectedRows);
  };
  return (slice) => {
    const rounds = isUpsert ? distinctRounds(table, slice) : [slice];
    if (rounds.length === 1) {
      return send(slice);
    }
    return source.transaction(async () => {
      for (const round of rounds) {
        await send(round);
      }
      return slice.length;
    });
  };
}

function assignGenerated(rows: readonly object[], name: string, returned: { id: number }[]): void {
  const given = new Set(rows.map((row) => fieldOf(row, name)));
  const fresh = returned.filter(({ id }) => !given.has(id));
  const waiting = rows.filter((row) => fieldOf(row, name) == null);
  // When a unique column made the database skip a row, the numbers can no longer be matched by position.
  if (fresh.length === waiting.length) {
    waiting.forEach((row, index) => setField(row, name, fresh[index].id));
  }
}

/**
 * PostgreSQL refuses an upsert that touches one row twice. A key's second row therefore goes into a second statement,
 * and so on, which gives the same result as SQLite's row-by-row upsert.
 */
function distinctRounds({ primaryKeys }: TableDescription, rows: readonly object[]): object[][] {
  const rounds: object[][] = [];
  const seen = new Map<unknown, number>();
  for (const row of rows) {
    const parts = primaryKeys.map((name) => fieldOf(row, name));
    const key = parts.some((part) => part == null) ? row : parts.join('\0');
    const round = seen.get(key) ?? 0;
    seen.set(key, round + 1);
    (rounds[round] ??= []).push(row);
  }
  return rounds;
}

function storedValue(row: object, column: ColumnDescription): unknown {
  return toStored(column.kind, fieldOf(row, column.name) ?? column.default);
}

function quote(name: string): string {
  return `"${name}"`;
}

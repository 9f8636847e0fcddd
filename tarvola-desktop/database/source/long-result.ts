import { once } from 'node:events';
import { type CompiledQuery, type RawBuilder, sql } from 'kysely';
import { startBeside } from '#desktop/support/start-beside';
import type { RawRow } from '../schema/table';
import type { Runner } from './data-source';

/** A result that may be too long to be held at once. */
export interface LongResult {
  /** What the statement needs first, such as a temporary table. */
  preparations: readonly RawBuilder<unknown>[];
  statement: RawBuilder<RawRow>;
  /** How many rows to pass over. */
  offset?: number;
  portionSize: number;
}

/** What the reader thread gets. */
export interface ReaderOrder {
  path: string;
  preparations: CompiledQuery[];
  query: CompiledQuery;
  offset: number;
  portionSize: number;
}

/** Rows without their column names, which would make up most of a message. */
export interface ReaderPortion {
  names: string[];
  rows: unknown[][];
}

/**
 * SQLite answers a statement on the thread that asks, and sorting a million rows takes it seconds. So a thread reads
 * through a connection of its own, one portion for each message.
 */
export async function* readSqlite(
  db: Runner,
  path: string,
  result: LongResult,
  signal: AbortSignal,
): AsyncGenerator<RawRow[]> {
  const { preparations, statement, offset = 0, portionSize } = result;
  const workerData: ReaderOrder = {
    path,
    preparations: preparations.map((preparation) => preparation.compile(db)),
    query: statement.compile(db),
    offset,
    portionSize,
  };
  const worker = startBeside(import.meta.url, 'reader-thread', { workerData });
  try {
    while (true) {
      worker.postMessage('next');
      const [{ names, rows }]: ReaderPortion[] = await once(worker, 'message', { signal });
      if (rows.length === 0) return;
      yield rows.map((values) => Object.fromEntries(names.map((name, index) => [name, values[index]])));
    }
  } finally {
    await worker.terminate();
  }
}

export async function* readPostgres(db: Runner, result: LongResult): AsyncGenerator<RawRow[]> {
  const { preparations, statement, offset = 0, portionSize } = result;
  const transaction = await db.startTransaction().setIsolationLevel('repeatable read').execute();
  try {
    for (const preparation of preparations) await preparation.execute(transaction);
    await sql`declare long_result no scroll cursor for ${statement}`.execute(transaction);
    await sql`move forward ${sql.lit(offset)} in long_result`.execute(transaction);
    while (true) {
      const { rows } = await sql<RawRow>`fetch forward ${sql.lit(portionSize)} from long_result`.execute(transaction);
      if (rows.length === 0) return;
      yield rows;
    }
  } finally {
    await transaction.rollback().execute();
  }
}

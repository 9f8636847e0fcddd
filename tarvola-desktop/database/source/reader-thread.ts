/*
 * Reads one long SQLite result on its own thread and answers each message with the next portion.
 * The generator keeps its place between messages, so rows are read only when asked for.
 */
import { parentPort, workerData } from 'node:worker_threads';
import Database from 'better-sqlite3';
import type { ReaderOrder, ReaderPortion } from './long-result';

function* portions({ path, preparations, query, offset, portionSize }: ReaderOrder): Generator<ReaderPortion> {
  const database = new Database(path, { readonly: true });
  // Temporary tables can be written all the same.
  database.exec('begin');
  for (const { sql, parameters } of preparations) database.prepare(sql).run(parameters);

  const statement = database.prepare<unknown[], unknown[]>(query.sql).raw();
  const names = statement.columns().map(({ name }) => name);
  let toSkip = offset;
  let rows: unknown[][] = [];
  for (const row of statement.iterate(query.parameters)) {
    // With an offset of 2, the counter passes over two rows at 2 and 1, and keeps the third at 0.
    if (toSkip-- > 0) continue;
    rows.push(row);
    if (rows.length === portionSize) {
      yield { names, rows };
      rows = [];
    }
  }
  yield { names, rows };
  // An empty portion marks the end: 5 rows in portions of 2 arrive as 2, 2, 1 and 0.
  yield { names, rows: [] };
}

const reading = portions(workerData);
parentPort?.on('message', () => parentPort?.postMessage(reading.next().value));

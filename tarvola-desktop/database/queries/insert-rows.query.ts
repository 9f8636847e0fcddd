import { setImmediate } from 'node:timers/promises';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { classOf, fieldOf, type OneOrMany, setField, toList } from '../schema/row-class';
import { tableOf } from '../schema/table';
import { sourceOf } from '../source/sources';
import { BuildQuery } from './build.query';
import { SelectBaseQuery } from './select/select-base.query';
import { UpdateRowsQuery } from './update-rows.query';
import { settleUnlistedReferences } from './write/listed-references';
import { retryDeadlocks } from './write/retry-deadlocks';
import { POSTGRES_PARAMETER_LIMIT, type SliceWriter, sliceWriter } from './write/slice-writers';
import { slices } from './write/slices';

/** On SQLite a commit costs about as much as writing a slice, so a few slices share one. */
export const SLICES_PER_COMMIT = 4;

/** Writes rows of one class in slices. When a slice fails, the slices before it stay written. */
export class InsertRowsQuery {
  /** Inserts the rows whose key is not stored yet. */
  static do(rows: OneOrMany<object>): Promise<void> {
    return write(toList(rows), []);
  }

  /** Inserts the rows; of a stored row, exactly the named columns are overwritten. */
  static orUpdate<Row extends object>(rows: readonly Row[], ...columns: (keyof Row & string)[]): Promise<void>;
  static orUpdate<Row extends object>(row: Row, ...columns: (keyof Row & string)[]): Promise<void>;
  static orUpdate(rows: OneOrMany<object>, ...columns: string[]): Promise<void> {
    return write(toList(rows), columns);
  }

  /** Upserts the class's sync columns; the local ones when the first row carries no cloud data id. */
  static async orSync(rows: OneOrMany<object>): Promise<void> {
    const list = toList(rows);
    if (list.length === 0) {
      return;
    }
    const rowClass = classOf(list[0]);
    const localColumns = fieldOf(list[0], 'idData') === undefined ? rowClass.localSyncColumns?.() : undefined;
    await write(list, localColumns ?? rowClass.syncColumns?.() ?? []);
  }

  /** Makes the rows the complete content of a catalogue table: stored rows that the list lacks are hidden. */
  static async orSyncWithSoftDelete(rows: readonly { isDeleted?: boolean | null }[]): Promise<void> {
    if (rows.length === 0) {
      return;
    }
    const rowClass = classOf(rows[0]);
    const storedCount = await SelectBaseQuery.keyValuesCount(rowClass, []);
    if (storedCount > rows.length) {
      LogUtil.do(`Soft deleted ${storedCount - rows.length} ${rowClass.name}`);
    }
    // Writing first keeps the listed rows visible throughout, also when the second step fails.
    await InsertRowsQuery.orSync(rows);
    const { key } = tableOf(rowClass);
    const listed = rows.map((row) => fieldOf(row, key));
    await UpdateRowsQuery.wheres(rowClass, { isDeleted: true }, [BuildQuery.membership(rowClass, key, listed, true)]);
  }
}

async function write(given: readonly object[], overwrite: readonly string[]): Promise<void> {
  if (given.length === 0) {
    return;
  }
  const rowClass = classOf(given[0]);
  const table = tableOf(rowClass);
  await settleUnlistedReferences(rowClass, given);
  const required = table.columns.filter((column) => column.required);
  const rows = given.filter((row) => required.every(({ name }) => fieldOf(row, name) != null));
  const source = sourceOf(rowClass);
  const writeSlice = sliceWriter(source, rowClass, overwrite);
  const sequence = rowClass.sequenceColumn?.();
  if (sequence) {
    return writeInSequence(rows, sequence, writeSlice);
  }
  // A deadlock aborts a surrounding transaction, so there is nothing to try again inside one.
  const mayRetry = overwrite.length > 0 && !source.db.isTransaction;
  const size = Math.min(Lib.config.insertSliceSize, Math.floor(POSTGRES_PARAMETER_LIMIT / table.columns.length));
  const sliceBySlice = async (part: readonly object[]) => {
    for (const slice of slices(part, size)) {
      await (mayRetry ? retryDeadlocks(() => writeSlice(slice)) : writeSlice(slice));
    }
  };
  if (source.kind === 'postgres' || rows.length <= size || source.db.isTransaction) {
    return sliceBySlice(rows);
  }
  for (const run of slices(rows, size * SLICES_PER_COMMIT)) {
    // A run that fails is repeated in single slices, so that those before the faulty one stay written.
    await writeSlice(run).catch(() => sliceBySlice(run));
    // SQLite works synchronously; this lets the shell answer in between.
    await setImmediate();
  }
}

async function writeInSequence(rows: readonly object[], column: string, writeSlice: SliceWriter): Promise<void> {
  for (const row of rows) {
    while ((await writeSlice([row])) === 0) {
      setField(row, column, Number(fieldOf(row, column)) + 1);
    }
  }
}

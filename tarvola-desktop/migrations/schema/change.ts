import type { DatabaseKind, Dialect } from './dialect';
import type { Table } from './table';

/** The tables as the changes so far have left them, by name. */
export type Schema = Map<string, Table>;

/** The statements that make a change, and those that take it back. */
export interface Statements {
  up: readonly string[];
  down: readonly string[];
}

/** Moves the description of the schema forward and says how a database follows. It never looks at a database. */
export type Change = (schema: Schema, dialect: Dialect) => Statements;

/** Several changes as one; they are taken back last first. */
export const inOrder =
  (...changes: Change[]): Change =>
  (schema, dialect) => {
    const parts = changes.map((change) => change(schema, dialect));
    return { up: parts.flatMap(({ up }) => up), down: parts.toReversed().flatMap(({ down }) => down) };
  };

/** For what the two kinds of database do differently; a kind that is left out does nothing. */
export const byKind =
  (changes: Partial<Record<DatabaseKind, Change>>): Change =>
  (schema, dialect) =>
    (changes[dialect.kind] ?? inOrder())(schema, dialect);

/** Hand-written SQL, for changes to data. */
export const statement =
  (up: string, down?: string): Change =>
  () => ({ up: [up], down: down ? [down] : [] });

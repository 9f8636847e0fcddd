import type { InputSignalWithTransform, OutputRef } from '@angular/core';
import type { DatatableCellComponentName, cellRegistry } from './cell-registry';

type CellOf<Name extends DatatableCellComponentName> = InstanceType<
  Awaited<ReturnType<(typeof cellRegistry)[Name]['load']>>
>;

type Accepted<Member> = Member extends InputSignalWithTransform<infer _Read, infer Written> ? Written : never;
type Emitted<Member> = Member extends OutputRef<infer Value> ? Value : never;

// Declared through a method, so that a page may name a narrower value than a generic cell promises.
type Listener<Value, Row> = { listen(value: Value, row: Row): void }['listen'];

type CellInputs<Cell, Row> = {
  [Key in keyof Cell as [Accepted<Cell[Key]>] extends [never] ? never : Key]?: (row: Row) => Accepted<Cell[Key]>;
};

type CellOutputs<Cell, Row> = {
  [Key in keyof Cell as Cell[Key] extends OutputRef<unknown> ? Key : never]?: Listener<Emitted<Cell[Key]>, Row>;
};

/** Names the component that draws a column's cells, and wires it to the row. */
export type DatatableColumnComponent<Row> = {
  [Name in DatatableCellComponentName]: {
    name: Name;
    /** An input without a function keeps the component's own default. */
    input?: CellInputs<CellOf<Name>, Row>;
    output?: CellOutputs<CellOf<Name>, Row>;
    /** Draws a plain cell for this row instead. */
    doNotUseColumnComponent?: (row: Row) => boolean;
  };
}[DatatableCellComponentName];

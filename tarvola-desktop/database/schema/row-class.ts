/** A value that identifies a row or that a column is compared with. */
export type KeyValue = string | number | boolean;

export type OneOrMany<Value> = Value | readonly Value[];

/**
 * What the statement builders ask of the class of a table. Rows are loaded without running the constructor, so a row
 * class keeps its state in plain fields only.
 */
export interface RowClass<Row extends object = object> {
  readonly name: string;
  readonly prototype: Row;
  /** The conflict target of upserts. Default: the first of `composite`, `userEmail` and `id` that the table has. */
  primaryKeys?(): readonly string[];
  /** The columns that an upsert of cloud rows overwrites. */
  syncColumns?(): readonly string[];
  /** The columns that an upsert of locally made rows overwrites. */
  localSyncColumns?(): readonly string[];
  /** Columns that an upsert overwrites only on a condition, in which the incoming row is called `excluded`. */
  guardedColumns?(): { columns: readonly string[]; condition: string }[];
  /** A numeric key that orders the rows: a new row whose value is taken gets the next free one. */
  sequenceColumn?(): string;
  /** The relations loaded with every select; `a.b` is the relation `b` of the already listed relation `a`. */
  joinColumns?(): readonly string[];
  isSqliteOnly?(): boolean;
  /** The many-to-many relation that holds a group's members. */
  relationColumn?(): string;
}

export type RowOf<Class extends RowClass> = Class['prototype'];

export type ColumnName<Class extends RowClass> = keyof RowOf<Class> & string;

/** A condition on one column. An absent value restricts nothing; an empty list matches nothing. */
export type KeyPair<Key extends string = string> = readonly [key: Key, values: OneOrMany<KeyValue> | null | undefined];

export type KeyPairOf<Class extends RowClass> = KeyPair<ColumnName<Class>>;

/** New column values: null empties a column, undefined leaves it alone. */
export type ChangeSet<Row> = { [Name in keyof Row]?: Row[Name] | null };

export type IdClass = RowClass<{ id?: string | number }>;

/** A table whose rows belong to users. */
export type OwnedClass = RowClass<{ userEmail?: string }>;

export type ConvertibleClass = RowClass<{ toDto(): unknown }>;

export type DtoOf<Class extends ConvertibleClass> = Awaited<ReturnType<RowOf<Class>['toDto']>>;

export function toList<Value>(values: OneOrMany<Value>): readonly Value[] {
  return isList(values) ? values : [values];
}

function isList<Value>(values: OneOrMany<Value>): values is readonly Value[] {
  return Array.isArray(values);
}

export function classOf(row: object): RowClass {
  return row.constructor;
}

/** Reads a field whose name is known only from a table's description. */
export function fieldOf(row: object, name: string): unknown {
  return (row as Record<string, unknown>)[name];
}

export function setField(row: object, name: string, value: unknown): void {
  (row as Record<string, unknown>)[name] = value;
}

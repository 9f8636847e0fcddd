import type { RowClass, RowOf } from './row-class';

/** The kinds of column, with the type that each has in a row. `integer` covers 64-bit columns too. */
export interface ColumnValues {
  text: string;
  integer: number;
  real: number;
  boolean: boolean;
  binary: Uint8Array;
}

export type ColumnKind = keyof ColumnValues;

export interface ColumnDescription {
  name: string;
  kind: ColumnKind;
  generated?: boolean;
  default?: unknown;
  listedIn?: () => RowClass;
  keepsUnlisted?: boolean;
  required?: boolean;
}

export interface JoinTableRelation {
  kind: 'manyToMany';
  target: () => RowClass;
  table: string;
  ownColumn: string;
  targetColumn: string;
}

export type Relation = { kind: 'belongsTo'; target: () => RowClass; joinColumn: string } | JoinTableRelation;

/** A row as the database client delivers it. */
export type RawRow = Record<string, unknown>;

interface Declarations {
  tableName?: string;
  columns: ColumnDescription[];
  relations: Map<string, Relation>;
}

const DEFAULT_KEYS = ['composite', 'userEmail', 'id'];
const declarations = new WeakMap<object, Declarations>();
const tables = new WeakMap<RowClass, TableDescription>();

/** What the decorators have declared on one prototype, without its bases. */
export function declarationsOf(prototype: object): Declarations {
  const declared = declarations.get(prototype) ?? { columns: [], relations: new Map() };
  declarations.set(prototype, declared);
  return declared;
}

export class TableDescription {
  readonly name: string;
  readonly columns: readonly ColumnDescription[];
  readonly primaryKeys: readonly string[];
  private readonly columnsByName: Map<string, ColumnDescription>;
  private readonly relations: Map<string, Relation>;

  constructor(rowClass: RowClass) {
    const chain: Declarations[] = [];
    for (let prototype = rowClass.prototype; prototype; prototype = Object.getPrototypeOf(prototype)) {
      chain.unshift(declarationsOf(prototype));
    }
    const name = chain.findLast((declared) => declared.tableName)?.tableName;
    if (!name) {
      throw new Error(`${rowClass.name} has no table`);
    }
    this.name = name;
    this.columnsByName = new Map(chain.flatMap(({ columns }) => columns).map((column) => [column.name, column]));
    this.columns = [...this.columnsByName.values()];
    this.relations = new Map(chain.flatMap(({ relations }) => [...relations]));
    this.primaryKeys = rowClass.primaryKeys?.() ?? DEFAULT_KEYS.filter((key) => this.has(key)).slice(0, 1);
  }

  has(name: string): boolean {
    return this.columnsByName.has(name);
  }

  column(name: string): ColumnDescription {
    return this.found(this.columnsByName.get(name), `column ${name}`);
  }

  relation(name: string): Relation {
    return this.found(this.relations.get(name), `relation ${name}`);
  }

  /** The column by which other tables refer to this one. */
  get key(): string {
    return this.found(this.primaryKeys.length === 1 ? this.primaryKeys[0] : undefined, 'single primary key');
  }

  private found<Value>(value: Value | undefined, what: string): Value {
    if (value === undefined) {
      throw new Error(`${this.name} has no ${what}`);
    }
    return value;
  }
}

export function tableOf(rowClass: RowClass): TableDescription {
  const table = tables.get(rowClass) ?? new TableDescription(rowClass);
  tables.set(rowClass, table);
  return table;
}

/** Makes a row from stored values. Empty columns stay absent. */
export function hydrate<Class extends RowClass>(rowClass: Class, raw: RawRow): RowOf<Class> {
  const row = Object.create(rowClass.prototype);
  for (const { name, kind } of tableOf(rowClass).columns) {
    const value = raw[name];
    if (value != null) {
      row[name] = kind === 'boolean' ? Boolean(value) : value;
    }
  }
  return row;
}

/** A field's value as it is bound to a statement. Both databases read 1 and 0 as truth values. */
export function toStored(kind: ColumnKind, value: unknown): unknown {
  switch (typeof value) {
    case 'undefined':
      return null;
    case 'boolean':
      return kind === 'text' ? String(value) : Number(value);
    case 'number':
      if (Number.isNaN(value)) {
        return null;
      }
      // SQLite would turn 12 into the text "12.0", and PostgreSQL refuses a fraction for a whole number.
      return kind === 'text' ? String(value) : kind === 'integer' ? Math.round(value) : value;
    default:
      return value;
  }
}

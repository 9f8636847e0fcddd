import type { RowClass } from './row-class';
import { type ColumnKind, type ColumnValues, declarationsOf, type Relation } from './table';

/** Fits only a field whose type suits the column. */
type FieldDecorator<Value> = <Name extends string>(
  prototype: { [Field in Name]?: Value | null } & object,
  name: Name,
) => void;

interface ColumnOptions<Value> {
  /** The database numbers rows that come without a value, and an insert writes the number back into the row. */
  generated?: boolean;
  /** Stored when a row is inserted without a value for the field. */
  default?: Value;
  /** The catalogue table whose ids the column holds. A value that it lacks counts as none. */
  listedIn?: () => RowClass;
  /** The column keeps what the catalogue lacks, which gets a hidden row there. */
  keepsUnlisted?: boolean;
  /** A row without a value is not stored. */
  required?: boolean;
}

/** Names the table of a row class. The migrations create it; this only describes it. */
export function Table(name: string) {
  return (rowClass: RowClass): void => {
    declarationsOf(rowClass.prototype).tableName = name;
  };
}

/** Stores the field in the column of the same name. Subclasses inherit columns and relations. */
export function Column<Kind extends ColumnKind>(
  kind: Kind,
  options: ColumnOptions<ColumnValues[Kind]> = {},
): FieldDecorator<ColumnValues[Kind]> {
  return (prototype, name) => {
    declarationsOf(prototype).columns.push({ name, kind, ...options });
  };
}

function relation(description: Relation) {
  return (prototype: object, name: string): void => {
    declarationsOf(prototype).relations.set(name, description);
  };
}

/** The row of another table whose primary key this row holds in `joinColumn`. Writers set that column themselves. */
export function BelongsTo(target: () => RowClass, joinColumn: string) {
  return relation({ kind: 'belongsTo', target, joinColumn });
}

/** The rows of another table that a join table pairs with this row. */
export function ManyToMany(
  target: () => RowClass,
  through: { table: string; ownColumn: string; targetColumn: string },
) {
  return relation({ kind: 'manyToMany', target, ...through });
}

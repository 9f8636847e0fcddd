import type { DatabaseKind } from '#desktop/migrations/schema/dialect';
import { type ChangeSet, classOf, fieldOf, type RowClass, type RowOf, setField } from '../schema/row-class';
import { sourceOf } from '../source/sources';
import { baseClasses, customerClasses, firmwareBinaryClass, parameterClasses } from './entity-lists';
import { ItemHelp } from './item.help';

/** The lists of row classes, and the default conversions of a row over its class's sync columns. */
export class EntityHelp {
  /** The classes of the device catalogue. */
  static parameter(kind: DatabaseKind): RowClass[] {
    return parameterClasses(kind);
  }

  static base(kind: DatabaseKind): RowClass[] {
    return baseClasses(kind);
  }

  /** Every class of the desktop application. */
  static customer(kind: DatabaseKind): RowClass[] {
    return customerClasses(kind);
  }

  static admin(kind: DatabaseKind): RowClass[] {
    return baseClasses(kind);
  }

  /** The class of firmware images in the database that is in use. */
  static firmwareBinary() {
    return firmwareBinaryClass(sourceOf().kind);
  }

  static isItem(rowClass: RowClass): boolean {
    return ItemHelp.all().some((itemClass) => itemClass === rowClass);
  }

  static fromDto<Row extends object>(rowClass: RowClass, row: Row, dto: object): Row {
    for (const name of rowClass.syncColumns?.() ?? []) {
      setField(row, name, fieldOf(dto, name));
    }
    return row;
  }

  /** Fields that the record leaves out become null, so that the update clears them. */
  static updateFromDto<Class extends RowClass>(rowClass: Class, dto: object): ChangeSet<RowOf<Class>> {
    const changes: ChangeSet<RowOf<Class>> = {};
    for (const name of rowClass.syncColumns?.() ?? []) {
      setField(changes, name, fieldOf(dto, name) ?? null);
    }
    return changes;
  }

  static toDto<Row extends object>(row: Row): Partial<Row> {
    const dto: Partial<Row> = {};
    return EntityHelp.fromDto(classOf(row), dto, row);
  }

  static getClass(row: object): RowClass {
    return classOf(row);
  }
}

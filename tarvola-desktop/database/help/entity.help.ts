import { type ChangeSet, classOf, fieldOf, type RowClass, type RowOf, setField } from '../schema/row-class';

/** The default conversions between a row and its transfer record, over the class's sync columns. */
export class EntityHelp {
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

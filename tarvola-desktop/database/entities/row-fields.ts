import { ConvertUtil } from '#desktop/support/convert.util';
import type { RowClass } from '../schema/row-class';

/** A row that holds just the given fields, as a loaded one does. */
export function rowOf<Row extends object>(rowClass: RowClass<Row>, fields: NoInfer<Partial<Row>>): Row {
  return Object.assign(Object.create(rowClass.prototype), fields);
}

/** The named fields of a row or a record, in the order of the names. */
export function pick<Source, Name extends keyof Source>(source: Source, names: readonly Name[]): Pick<Source, Name> {
  return Object.fromEntries(names.map((name) => [name, source[name]])) as Pick<Source, Name>;
}

type OrNull<Fields> = { [Name in keyof Fields]-?: NonNullable<Fields[Name]> | null };

/** The change set that makes the columns equal to the fields: an absent value empties its column. */
export function orNull<Fields extends object>(fields: Fields): OrNull<Fields> {
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, value ?? null])) as OrNull<Fields>;
}

/** A list column's texts; the empty text is the empty list. */
export function splitList(text: string | undefined): string[] | undefined {
  return ConvertUtil.do(text, (list) => (list ? list.split(',') : []));
}

/** Drops the fields without a value from a record that is being handed out. Its type says which ones may go. */
export function present<Dto extends object>(dto: Dto): Dto {
  ConvertUtil.deleteEmpty(dto);
  return dto;
}

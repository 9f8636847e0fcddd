import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { ConfigTable } from './config-table';
import { catalogueId, idList } from './parameter-ids';

/** By short id; undefined for an entry that holds nothing. */
export type Values = Readonly<Record<string, string | undefined>>;

/** A key may list several ids. They take its value alike, or one after the other from a list of numbers. */
export function values(table: Record<string, string | undefined | number[]>): Values {
  return Object.fromEntries(
    Object.entries(table).flatMap(([ids, value]) =>
      idList(ids).map((id, position) => [id, Array.isArray(value) ? String(value[position]) : value]),
    ),
  );
}

export function defaultsOf(table: ConfigTable): Values {
  return Object.fromEntries(Array.from(table, ([id, { defaultValue }]) => [id, defaultValue]));
}

/** Which parameters a device holds a factory and a user entry for, and their values. */
export interface HeldParameters {
  factoryIds: readonly string[];
  factory: Values;
  userIds: readonly string[];
  user: Values;
}

export function parameterDataList(held: HeldParameters, entryOf: typeof storedEntry): ParameterDataEntry[] {
  return [
    ...held.factoryIds.map((id) => entryOf(id, held.factory[id], false)),
    ...held.userIds.map((id) => entryOf(id, held.user[id], true)),
  ];
}

export function storedEntry(id: string, data: string | undefined, isUserData: boolean): ParameterDataEntry {
  return { ...(data !== undefined && { data }), isUserData, parameterId: catalogueId(id) };
}

/** As a device reports it, which does not mark a factory entry as such. */
export function readEntry(id: string, data: string | undefined, isUserData: boolean): ParameterDataEntry {
  return { parameterId: catalogueId(id), ...(data !== undefined && { data }), ...(isUserData && { isUserData }) };
}

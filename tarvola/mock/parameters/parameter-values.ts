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

/** Only a stored collar marks its factory entries as such. */
export function parameterDataList(held: HeldParameters, form: 'admin' | 'customer'): ParameterDataEntry[] {
  return [
    ...held.factoryIds.map((id) => entry(id, held.factory[id], form === 'customer' ? false : undefined)),
    ...held.userIds.map((id) => entry(id, held.user[id], true)),
  ];
}

export function entry(id: string, data: string | undefined, isUserData: boolean | undefined): ParameterDataEntry {
  return {
    parameterId: catalogueId(id),
    ...(data !== undefined && { data }),
    ...(isUserData !== undefined && { isUserData }),
  };
}

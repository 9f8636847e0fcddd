import type { ParameterConfigDto } from '#common/records/catalogue/parameter';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { inFieldOrder } from '../field-order';
import { catalogueId, idList } from './parameter-ids';

export type Config = Omit<ParameterConfigDto, 'parameterId'>;
/** A device type's parameters by short id, in its order. */
export type ConfigTable = ReadonlyMap<string, Config>;
/** Limits are written "1..5". */
export type ConfigRow = [
  ids: string,
  access: UserAccess | undefined,
  limits?: string,
  defaultValue?: string,
  more?: Config,
];

const fieldOrder = 'validValueRange minFirmwareVersion parsedMin parsedMax parsedList defaultValue minPcbTypeId';

export const UNSIGNED_LIMIT = 4_294_967_294;

/** The limits of a four-byte count with this factor. */
export const counted = (factor = 1): string => `0..${UNSIGNED_LIMIT * factor}`;
/** The limits of a text of so many bytes. */
export const text = (length: number): string => `..${'\ufffd'.repeat(length)}`;

/** A row takes the place of the base's entries with its ids; the others are appended. */
export function configTable(rows: readonly ConfigRow[], base: ConfigTable = new Map()): ConfigTable {
  const entries = rows.flatMap(([ids, userAccess, limits, defaultValue, more]) => {
    const [parsedMin, parsedMax] = limits?.split('..') ?? [];
    const config = definedFields({ ...more, parsedMin, parsedMax, defaultValue, userAccess });
    return idList(ids).map((id) => [id, config] as const);
  });
  return new Map([...base, ...entries]);
}

/** The same entries, with other access levels for some. */
export function withAccess(base: ConfigTable, changes: [ids: string, access: UserAccess | undefined][]): ConfigTable {
  const entries = changes.flatMap(([ids, userAccess]) =>
    idList(ids).map((id) => [id, definedFields({ ...base.get(id), userAccess })] as const),
  );
  return new Map([...base, ...entries]);
}

/** Only these entries, in this order. */
export function picked(table: ConfigTable, ids: readonly string[]): ConfigTable {
  return new Map(ids.map((id) => [id, table.get(id) ?? {}]));
}

/** Those under the two common stems, ascending. */
export function commonIds(table: ConfigTable): string[] {
  return [...table.keys()].filter((id) => id.length === 3).sort();
}

export function idsWith(
  table: ConfigTable,
  isWanted: (access: UserAccess | undefined) => boolean = () => true,
): string[] {
  return [...table].filter(([, { userAccess }]) => isWanted(userAccess)).map(([id]) => id);
}

export function configsOf(table: ConfigTable, ids = idsWith(table)): ParameterConfigDto[] {
  return ids.map((id) => inFieldOrder({ ...structuredClone(table.get(id)), parameterId: catalogueId(id) }, fieldOrder));
}

function definedFields(config: Config): Config {
  return Object.fromEntries(Object.entries(config).filter(([, value]) => value !== undefined));
}

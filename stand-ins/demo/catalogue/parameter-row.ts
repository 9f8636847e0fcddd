/*
 * Defines the compact tuple form in which the catalogue's parameters are written, and small
 * builders for the codings that recur in it. The builders return plain objects, so a row can
 * spread one and override single fields. Ranges are in raw steps, before offset and factor are
 * applied; toConfig turns them into displayed values.
 */
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { ParameterValueType, UserAccess } from '#common/records/enumerations/catalogue';
import type { Version } from '#common/records/catalogue/firmware';

/** How a parameter is coded. */
export type Coding = Partial<ParameterDto> & { value: ParameterValueType; length: number };

export type ParameterRow = [
  /** The whole id, or its last four digits. */
  id: string,
  identifier: number,
  name: string,
  coding: Coding & { minFirmwareVersion?: Version },
  access: UserAccess,
  factoryValue?: string,
];

export interface ParameterSection {
  subsystem: number;
  category: string;
  subcategory: string;
  rows: ParameterRow[];
}

/**
 * Short ids get one of two 20-digit prefixes, which makes 24 digits. Ids of four lowercase hex
 * digits compare as text in numeric order: '6ced' takes the first prefix, while '6cef' itself
 * already takes the second.
 */
export function catalogueId(id: string): string {
  if (id.length > 4) return id;
  return `${id < '6cef' ? '62a0532567a4b86f63c1' : '62a0532667a4b86f63c1'}${id}`;
}

export const coded = (value: ParameterValueType, length: number): Coding => ({ value, length });

/**
 * The range depends on max: without it, or with a max of 0, no range is set and min is dropped.
 */
export function whole(length: number, unit?: string, min?: number, max?: number): Coding {
  return { value: 'UNSIGNED_INT', length, unit, validValueRange: max ? { min, max } : undefined };
}

/** A time span that the device counts in steps; the limits are in steps too. */
export function span(length: number, factor: number, min?: number, max?: number): Coding {
  // The value has to follow the spread, because whole sets UNSIGNED_INT.
  return { ...whole(length, 'ms', min, max), value: 'TIME_SPAN', factor };
}

/**
 * The permitted values are the keys of the coding. Integer keys are listed in ascending order,
 * however they are written.
 */
export function choice(enumCoding: Record<number, string>): Coding {
  return {
    value: 'ENUMERATION',
    length: 1,
    enumCoding,
    validValueRange: { list: Object.keys(enumCoding).map(Number) },
  };
}

/** How much of one kind of data a device holds. */
export function amount(description: string, factor: number, unit = 'byte'): Coding {
  return { value: 'UNSIGNED_INT', length: 4, unit, factor, description, parameterType: 'RUNTIME' };
}

/**
 * Rows share this object, and toParameter copies it only one level deep, so changing its nested
 * range or coding in place would change many parameters.
 */
export const onOff = choice({ 0: 'Off', 1: 'On' });
/**
 * The upper limit is 86,400 itself, so a daily window can end at the very end of the day.
 */
export const daytime: Coding = { value: 'DAYTIME', length: 4, validValueRange: { min: 0, max: 86_400 } };
export const uhfFrequency = whole(4, 'Hz', 440_000_000, 445_000_000);
/**
 * The raw range 0 to 25 is displayed as -10 to 15 dBm once the offset is added.
 */
export const power: Coding = {
  value: 'RANGE',
  length: 1,
  unit: 'dBm',
  offset: -10,
  validValueRange: { min: 0, max: 25 },
};

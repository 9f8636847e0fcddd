import type { ParameterDto } from '../records/catalogue/parameter';
import type { ParameterValueType } from '../records/enumerations/catalogue';
import { ParameterError } from './parameter-error';

/** What the codec needs to know of a parameter. */
export type Coding = Pick<ParameterDto, 'value' | 'length' | 'factor' | 'offset'>;

export interface Scale {
  offset: number;
  factor: number;
}

type Type = ParameterValueType | undefined;

const INTEGER_KINDS: readonly Type[] = [
  'UNSIGNED_INT',
  'TIME',
  'DAYTIME',
  'DATE_TIME',
  'RANGE',
  'TIME_SPAN',
  'MESSAGE_MODE',
  'FLAGS',
  'ENUMERATION',
  'BAND_FLAGS',
  'TIME_ZONE',
];

const TIME_ZONE_OFFSET = -128;

/** The widths of the numbers of a dotted text. The first number lies at the end of the field. */
export const VERSION_WIDTHS = {
  IP_ADDRESS: [1, 1, 1, 1],
  VERSION_1_1_1_1: [1, 1, 1, 1],
  VERSION_2_2: [2, 2],
  VERSION_2_1_1: [2, 1, 1],
};

export const LIST_ITEM_SIZES = { LIST_UNSIGNED_INT_4: 4, LIST_UNSIGNED_INT_2: 2, LIST_DATE_TIME_AND_HEX_8: 8 };

/** Milliseconds in one step of a beacon pattern's period. */
export const PERIOD_STEP = 50;
export const FIRST_YEAR = 2000;
export const DAY = 86_400_000;

export const isIntegerKind = (type: Type) => INTEGER_KINDS.includes(type);

/** All bits set is a value of these types, so they have no way to say that they hold none. */
export const isAlwaysConfigured = (type: Type) => type === 'FLAGS' || type === 'SIGNED_INT';

export function scaleOf({ value, offset, factor }: Coding): Scale {
  return { offset: value === 'TIME_ZONE' ? TIME_ZONE_OFFSET : (offset ?? 0), factor: factor ?? 1 };
}

export function unknownTypeMessage(parameter: Coding): string {
  return parameter.value
    ? `${ParameterError.UNKNOWN_VALUETYPE}: ${parameter.value}.`
    : `${ParameterError.NO_VALUETYPE}, possibly obsolete Parameter. ${JSON.stringify(parameter)}`;
}

import type { ValidValueRange } from '../records/catalogue/parameter';
import { NOT_CONFIGURED, writeUnsigned } from './field';
import { Parse } from './parse';
import type { Coding } from './value-types';

/** A valid value range in display values. */
export interface RangeDisplay {
  max?: string;
  min?: string;
  /** An entry is absent where its bytes stand for "not configured". */
  list?: (string | undefined)[];
}

export class ParseRange {
  /** A bound that the range does not give is the end of what the field can hold. */
  static do(parameter: Coding, range?: ValidValueRange | null): RangeDisplay {
    const length = parameter.length ?? 0;
    const fieldOf = (raw: number) => writeUnsigned(new Uint8Array(length), raw);
    const shown = (field: Uint8Array) => Parse.do(parameter, field)?.toString();
    if (range?.list) return { list: range.list.map(fieldOf).map(shown) };

    const largest = new Uint8Array(length).fill(NOT_CONFIGURED).fill(NOT_CONFIGURED - 1, 0, 1);
    return {
      max: shown(range?.max == null ? largest : fieldOf(range.max)),
      min: shown(range?.min == null ? new Uint8Array(length) : fieldOf(range.min)),
    };
  }
}

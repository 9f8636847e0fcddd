import type { Version } from '../records/catalogue/firmware';
import type { ParameterConfigDto, ValidValueRange } from '../records/catalogue/parameter';
import { readUnsigned } from './field';
import { ParameterError } from './parameter-error';
import type { Coding } from './value-types';

interface Board {
  major: number;
  minor: number;
}

export class Validate {
  /** Whether an encoded field lies in the range. A bound of 0 is no bound; a range that says nothing admits nothing. */
  static do(field: Uint8Array, range?: ValidValueRange | null, type?: Coding['value']): boolean {
    if (!range) return true;
    if (range.bytewise) return Validate.bytewise(field, range.bytewise, type);
    if (range.max || range.min) return Validate.interval(field, range);
    return range.list ? Validate.list(field, range.list) : false;
  }

  static interval(field: Uint8Array, { min, max }: ValidValueRange): boolean {
    const value = readUnsigned(field);
    return !(max && value > max) && !(min && value < min);
  }

  static list(field: Uint8Array, list: number[]): boolean {
    return list.includes(readUnsigned(field));
  }

  /** The groups follow the display text, which begins with byte 0 for a beacon pattern and ends with it otherwise. */
  static bytewise(field: Uint8Array, text: string, type?: Coding['value']): boolean {
    const groups = Validate.parseBytewise(text);
    if (type !== 'VHF_PATTERN') groups.reverse();
    return field.every((byte, index) => Validate.do(Uint8Array.of(byte), groups[index]));
  }

  /** Reads groups such as "1,2;4..200", in the order of the text. */
  static parseBytewise(text: string): ValidValueRange[] {
    return text.split(';').map((group) => {
      const parts = group.split('.').map(Number);
      return parts.length === 3 ? { min: parts[0], max: parts[2] } : { list: group.split(',').map(Number) };
    });
  }

  static firmware(minimum: Version, firmware?: { version: Version }): void {
    if (!firmware) throw ParameterError.PARAMETER_REQUIRES_FIRMWARE;
    const { major, minor, release } = firmware.version;
    const lead = major - minimum.major || minor - minimum.minor || release - minimum.release;
    if (lead < 0) throw ParameterError.FIRMWARE_VERSION_TOO_SMALL;
  }

  static pcbType(minimum?: Board, board?: Board): void {
    if (!minimum || !board) throw ParameterError.PARAMETER_REQUIRES_PCBTYPE;
    const lead = board.major - minimum.major || board.minor - minimum.minor;
    if (lead < 0) throw ParameterError.PCBTYPE_VERSION_TOO_SMALL;
  }

  static sameParameterId({ id }: { id: string }, { parameterId }: ParameterConfigDto): void {
    if (id !== parameterId) throw ParameterError.PARAMETER_MISSMATCH;
  }
}

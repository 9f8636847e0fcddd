/*
 * Decodes the raw bytes of one parameter into a number or text, keeping no state between calls. A
 * field passes the "configured" check first, then its type picks the decoder, and the scale
 * applies to the numeric kinds only. Composite types cut the field into fixed slices and join the
 * parts with commas, dots or a dash.
 */
import { floatView, NOT_CONFIGURED, readSigned, readUnsigned, slice } from './field';
import { ParameterError } from './parameter-error';
import {
  type Coding,
  DAY,
  FIRST_YEAR,
  isAlwaysConfigured,
  isIntegerKind,
  LIST_ITEM_SIZES,
  PERIOD_STEP,
  scaleOf,
  unknownTypeMessage,
  VERSION_WIDTHS,
} from './value-types';

/**
 * False for an empty array too, which is what ends the loop in `list` at the end of a full field.
 */
const holdsData = (bytes: Uint8Array) => bytes.some((byte) => byte !== NOT_CONFIGURED);
const timeAndCode = (item: Uint8Array) => `${readUnsigned(slice(item, 0, 4))},${Parse.hexArray(slice(item, 4, 4))}`;

/** Turns the bytes that a device reports for a parameter into its display value. */
export class Parse {
  static do(parameter: Coding, field: Uint8Array): number | string | undefined {
    const type = parameter.value;
    if (!Parse.isConfigured(type, field)) return undefined;
    const { offset, factor } = scaleOf(parameter);
    // The offset goes in before the factor: a TIME_ZONE byte of 130 gives (130 - 128) × 1 = 2.
    const scaled = (raw: number) => (raw + offset) * factor;
    if (isIntegerKind(type)) return scaled(readUnsigned(field));

    switch (type) {
      case 'SIGNED_INT':
        return scaled(readSigned(field));
      case 'FLOAT':
        return scaled(floatView(field).getFloat32(0, true));
      case 'STRING':
      case 'PHONE': {
        // Only trailing zero bytes are cut. A field of zeros gives index -1, hence length 0 and an
        // empty text.
        const text = field.subarray(0, field.findLastIndex((byte) => byte !== 0) + 1);
        return new TextDecoder('utf-8', { ignoreBOM: true }).decode(text);
      }
      case 'DATE':
        return Parse.date(field);
      case 'DATE_TIME_AND_UNSIGNED_INT':
        // The factor and offset belong to the second number; the time stays raw.
        return `${readUnsigned(slice(field, 0, 4))},${scaled(readUnsigned(field.subarray(4)))}`;
      case 'IP_ADDRESS':
      case 'VERSION_1_1_1_1':
      case 'VERSION_2_2':
      case 'VERSION_2_1_1':
        return Parse.version(field, VERSION_WIDTHS[type]);
      case 'DATE_AND_VERSION_1_1_1':
        return `${Parse.date(field)},${slice(field, 3, 3).join('.')}`;
      case 'HEX':
        return Parse.hexArray(field);
      case 'HEX_DOT':
        return Parse.hexArray(field, '.');
      case 'VHF_PATTERN': {
        const [pulseType, pulseLength, period] = slice(field, 0, 3);
        return [pulseType, pulseLength, period * PERIOD_STEP].join();
      }
      case 'CALIBRATION_BIAS':
      case 'CALIBRATION_MATRIX':
        throw `${ParameterError.NOT_IMPLEMENTED}: ${type}.`;
      case 'LIST_UNSIGNED_INT_4':
      case 'LIST_UNSIGNED_INT_2':
        return Parse.list(field, LIST_ITEM_SIZES[type], readUnsigned);
      case 'LIST_DATE_TIME_AND_HEX_8':
        return Parse.list(field, LIST_ITEM_SIZES[type], timeAndCode);
      case 'GLOBALSTAR_ESN':
        return `${readSigned(slice(field, 3, 1))}-${readUnsigned(slice(field, 0, 3))}`;
      default:
        throw unknownTypeMessage(parameter);
    }
  }

  static isConfigured(type: Coding['value'], field: Uint8Array): boolean {
    return isAlwaysConfigured(type) || holdsData(field);
  }

  /** The list ends where nothing but unconfigured bytes follows. */
  static list(field: Uint8Array, itemSize: number, decode: (item: Uint8Array) => number | string): string {
    const items = [];
    // Looks at the whole remainder, so an unconfigured item before a configured one keeps its
    // place: 01 00 FF FF 02 00 in items of 2 gives "1,65535,2".
    for (let position = 0; holdsData(field.subarray(position)); position += itemSize) {
      items.push(decode(slice(field, position, itemSize)));
    }
    return items.join();
  }

  /** Days since 2000. */
  static date(field: Uint8Array): number {
    const [year, month, day] = slice(field, 0, 3);
    // Months count from 1 in the field but from 0 in `Date.UTC`: 24, 3, 1 gives 8826.
    return Math.round((Date.UTC(FIRST_YEAR + year, month - 1, day) - Date.UTC(FIRST_YEAR, 0)) / DAY);
  }

  static version(field: Uint8Array, widths: number[]): string {
    // Walks back from the end of the field, so `widths` must stay in display order: bytes 4, 3, 2,
    // 0 with widths 2, 1, 1 give "2.3.4".
    let position = field.length;
    const numbers = widths.map((width) => {
      position -= width;
      return readUnsigned(slice(field, position, width));
    });
    return numbers.join('.');
  }

  static hexArray(bytes: Uint8Array, separator = ''): string {
    return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(separator);
  }
}

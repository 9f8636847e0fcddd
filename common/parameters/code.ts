// The usual metadata lacks the patterns by which a missing digit shows.
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { floatView, NOT_CONFIGURED, slice, writeSigned, writeUnsigned } from './field';
import { ParameterError } from './parameter-error';
import {
  type Coding,
  DAY,
  FIRST_YEAR,
  isAlwaysConfigured,
  isIntegerKind,
  LIST_ITEM_SIZES,
  PERIOD_STEP,
  type Scale,
  scaleOf,
  unknownTypeMessage,
  VERSION_WIDTHS,
} from './value-types';

/** A family encoder fills the field, or answers nothing for a type of another family. */
type Encoded = Uint8Array | undefined;

const VERSION_BYTES = 4;

/**
 * A part missing from the text arrives as undefined, which `toInt` refuses, so a short text such
 * as 1.2.3 for an IP address fails instead of leaving zeros.
 */
function writeItem(field: Uint8Array, position: number, width: number, text: string | undefined): void {
  writeUnsigned(slice(field, position, width), Code.toInt(text));
}

/** 33 / 1.1 falls just short of 30 in binary arithmetic, and must not be cut down to 29. */
const toRaw = (text: string, { factor, offset }: Scale) => Number((Code.toInt(text) / factor - offset).toPrecision(15));

/** Turns the display value of a parameter into the bytes that a device stores. */
export class Code {
  /**
   * All encoders share one zeroed field, and the first that answers ends the chain. Bytes that an
   * encoder leaves alone therefore stay 0, unless it fills them itself as the lists do.
   */
  static do(parameter: Coding, value?: string | null): Uint8Array {
    // Only null and undefined clear a parameter. An empty string goes on to the encoders, where a
    // number type refuses it.
    if (value == null) return Code.handleNull(parameter);
    const field = new Uint8Array(parameter.length ?? 0);
    const scale = scaleOf(parameter);
    const encoded =
      Code.encodeInteger(parameter, value, field, scale) ??
      Code.encodeSignedAndFloat(parameter, value, field, scale) ??
      Code.encodeTextAndDate(parameter, value, field) ??
      Code.encodeComposite(parameter, value, field) ??
      Code.encodeHexAndPattern(parameter, value, field) ??
      Code.encodeUnsupported(parameter) ??
      Code.encodeList(parameter, value, field) ??
      Code.encodeGlobalstar(parameter, value, field);
    if (!encoded) throw unknownTypeMessage(parameter);
    return encoded;
  }

  /**
   * Runs before the encoders, so even a calibration type can be cleared. Types that count as
   * always configured, such as FLAGS, have no bytes to spare for "no value": 65535 in two bytes is
   * a real value there.
   */
  static handleNull({ value: type, length }: Coding): Uint8Array {
    if (isAlwaysConfigured(type)) throw ParameterError.INVALID_INPUT;
    return Code.fillRemaining(new Uint8Array(length ?? 0), 0);
  }

  /**
   * Raw is display / factor - offset: -3 with an offset of -10 becomes 7. What is left of a
   * fraction is dropped on writing, so 1500 with a factor of 1000 is stored as 1.
   */
  static encodeInteger({ value: type }: Coding, text: string, field: Uint8Array, scale: Scale): Encoded {
    return isIntegerKind(type) ? writeUnsigned(field, toRaw(text, scale)) : undefined;
  }

  static encodeSignedAndFloat({ value: type }: Coding, text: string, field: Uint8Array, scale: Scale): Encoded {
    if (type === 'SIGNED_INT') return writeSigned(field, toRaw(text, scale));
    if (type !== 'FLOAT') return undefined;
    const raw = Code.toFloat(text) / scale.factor - scale.offset;
    // Rounding to single precision turns 1e39 into Infinity, which `setFloat32` would store
    // without complaint.
    if (!Number.isFinite(Math.fround(raw))) throw ParameterError.VALUE_OUT_OF_RANGE;
    floatView(field).setFloat32(0, raw, true);
    return field;
  }

  static encodeTextAndDate({ value: type }: Coding, text: string, field: Uint8Array): Encoded {
    if (type === 'DATE') return Code.date(text, field);
    if (type !== 'STRING' && type !== 'PHONE') return undefined;
    if (type === 'PHONE' && !isValidPhoneNumber(text)) throw ParameterError.INVALID_PHONENUMBER;
    // Text that is too long is cut, not refused, and only whole characters are written: Aä in two
    // bytes leaves A and a zero, since ä needs two bytes itself.
    new TextEncoder().encodeInto(text, field);
    return field;
  }

  static encodeComposite({ value: type }: Coding, text: string, field: Uint8Array): Encoded {
    const [first, second] = text.split(',');
    switch (type) {
      case 'DATE_TIME_AND_UNSIGNED_INT':
        writeItem(field, 0, 4, first);
        // The second number takes whatever the first four bytes leave, two of them in a field of
        // six.
        writeItem(field, 4, field.length - 4, second);
        return field;
      case 'DATE_AND_VERSION_1_1_1':
        // The date fills bytes 0 to 2, and the three version numbers follow with one byte each.
        Code.date(first, field);
        for (const index of [0, 1, 2]) writeItem(field, 3 + index, 1, second?.split('.')[index]);
        return field;
      case 'IP_ADDRESS':
      case 'VERSION_1_1_1_1':
      case 'VERSION_2_2':
      case 'VERSION_2_1_1': {
        const numbers = text.split('.');
        // The first number belongs in the highest bytes, so the position moves down from the end:
        // 3.7 as VERSION_2_2 puts 3 at byte 2 and 7 at byte 0, giving 07000300.
        let position = VERSION_BYTES;
        for (const [index, width] of VERSION_WIDTHS[type].entries()) {
          position -= width;
          writeItem(field, position, width, numbers[index]);
        }
        return field;
      }
      default:
        return undefined;
    }
  }

  static encodeHexAndPattern({ value: type }: Coding, text: string, field: Uint8Array): Encoded {
    if (type === 'VHF_PATTERN') {
      const [pulseType, pulseLength, period] = text.split(',');
      writeItem(field, 0, 1, pulseType);
      writeItem(field, 1, 1, pulseLength);
      // The period is stored in whole steps, and the rest is lost: 1520 becomes 30 and reads back
      // as 1500.
      writeUnsigned(slice(field, 2, 1), Code.toInt(period) / PERIOD_STEP);
      return field;
    }
    if (type !== 'HEX' && type !== 'HEX_DOT') return undefined;
    const digits = type === 'HEX' ? text : text.replaceAll('.', '');
    // Checks the whole text, including digits that the next two steps drop: a last digit without a
    // partner, and pairs beyond the end of the field, which `set` would otherwise reject with a
    // RangeError. AB1 in two bytes is stored as ab00.
    if (/[^\da-f]/i.test(digits)) throw ParameterError.NAN;
    const pairs = digits.match(/../g) ?? [];
    field.set(pairs.slice(0, field.length).map((pair) => Code.toInt(pair, 16)));
    return field;
  }

  static encodeUnsupported({ value: type }: Coding): Encoded {
    if (type === 'CALIBRATION_BIAS') throw `${ParameterError.NOT_IMPLEMENTED}: ${type}`;
    if (type === 'CALIBRATION_MATRIX') throw `${ParameterError.NOT_IMPLEMENTED}: ${type}.`;
    return undefined;
  }

  /**
   * Unused places at the end are filled with 0xff, which marks them as empty: 1,65535,2 in eight
   * bytes gives 0100 ffff 0200 ffff. Items beyond the field are refused by `slice`.
   */
  static encodeList({ value: type }: Coding, text: string, field: Uint8Array): Encoded {
    const items = text.split(',');
    if (type === 'LIST_UNSIGNED_INT_4' || type === 'LIST_UNSIGNED_INT_2') {
      const size = LIST_ITEM_SIZES[type];
      for (const [index, item] of items.entries()) writeItem(field, index * size, size, item);
      return Code.fillRemaining(field, items.length * size);
    }
    if (type !== 'LIST_DATE_TIME_AND_HEX_8') return undefined;
    // Items come in pairs of eight bytes, so `index * 4` is the start of a pair: item 2 begins at
    // byte 8. An odd count fails on the missing code.
    for (let index = 0; index < items.length; index += 2) {
      writeItem(field, index * 4, 4, items[index]);
      const code = Code.toInt(items[index + 1], 16);
      // The code keeps the byte order of its text, unlike the integers. Reversing in place reaches
      // the field because `slice` gives a view of it and `writeUnsigned` returns that same view.
      writeUnsigned(slice(field, index * 4 + 4, 4), code).reverse();
    }
    return Code.fillRemaining(field, items.length * 4);
  }

  /**
   * Three bytes of serial come first, then one of manufacturer: 200-1234567 is stored as 87d612
   * and c8.
   */
  static encodeGlobalstar({ value: type }: Coding, text: string, field: Uint8Array): Encoded {
    if (type !== 'GLOBALSTAR_ESN') return undefined;
    const [manufacturer, serial] = text.split('-');
    writeItem(field, 3, 1, manufacturer);
    writeItem(field, 0, 3, serial);
    return field;
  }

  /** The longest beginning of the text that is a decimal number. */
  static toFloat(text = ''): number {
    // The pattern refuses spaces, a capital E and the word Infinity, which `parseFloat` would
    // accept. It lets +-5 through, which then fails as NaN, and 5-3, which reads as 5.
    const number = /^[\d+.e-]+$/.test(text) ? Number.parseFloat(text) : NaN;
    if (Number.isNaN(number)) throw ParameterError.NAN;
    return number;
  }

  /**
   * Decimal text goes through `toFloat`, so 1e3 and 2.0 count as integers. Hexadecimal text may
   * hold digits alone, with no sign or prefix.
   */
  static toInt(text = '', radix: 10 | 16 = 10): number {
    if (radix === 16) {
      if (!/^[\da-f]+$/i.test(text)) throw ParameterError.NAN;
      return Number.parseInt(text, radix);
    }
    const number = Code.toFloat(text);
    if (!Number.isInteger(number)) throw ParameterError.NOT_A_INT;
    return number;
  }

  /** Writes a count of days since 2000 as year, month and day. */
  static date(days: string, field: Uint8Array): Uint8Array {
    // Reckoned in UTC, so that the local time zone cannot shift the day. 9132 gives 2025-01-01,
    // stored as 19 01 01. The year has one byte, so day 93501, the end of 2255, is the last that
    // fits, and a negative count is refused too.
    const date = new Date(Date.UTC(FIRST_YEAR, 0) + Code.toInt(days) * DAY);
    const parts = [date.getUTCFullYear() - FIRST_YEAR, date.getUTCMonth() + 1, date.getUTCDate()];
    for (const [index, part] of parts.entries()) writeUnsigned(slice(field, index, 1), part);
    return field;
  }

  /**
   * Changes the field in place. A start at or past its end fills nothing, as with a full list.
   */
  static fillRemaining(field: Uint8Array, start: number): Uint8Array {
    return field.fill(NOT_CONFIGURED, start);
  }
}

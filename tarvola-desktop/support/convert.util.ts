import { capitalizeFirstLetter } from '#common/text';
import { TimeUtil } from './time.util';

type Absent = null | undefined;

/** A conversion that hands an absent value back as it is. */
export interface Conversion<From, To> {
  (value: From): To;
  (value: From | undefined): To | undefined;
  (value: From | null): To | null;
  (value: From | Absent): To | Absent;
}

/** A record after `deleteEmpty`: fields that could be absent are optional, and none is null. */
export type WithoutEmpty<Fields> = {
  [Key in keyof Fields as Extract<Fields[Key], Absent> extends never ? Key : never]: Fields[Key];
} & {
  [Key in keyof Fields as Extract<Fields[Key], Absent> extends never ? never : Key]?: NonNullable<Fields[Key]>;
};

export interface VersionNumbers {
  major: number;
  minor: number;
  release: number;
}

function conversion<From, To>(convert: (value: From) => To): Conversion<From, To>;
function conversion<From, To>(convert: (value: From) => To) {
  return (value: From | Absent) => ConvertUtil.do(value, convert);
}

const versionText = ({ major, minor, release }: Partial<VersionNumbers>) => `${major}.${minor}.${release}`;

/** Conversions between stored and transferred forms. */
export class ConvertUtil {
  static readonly stringToTime = conversion((text: string) => TimeUtil.fromString(text));
  static readonly timeToString = conversion((time: number) => TimeUtil.toString(time));
  static readonly timeToDateString = conversion((time: number) => TimeUtil.toDateString(time));
  static readonly timeToSecondsString = conversion((time: number) => TimeUtil.toSecondsString(time));
  static readonly stringToMicroTime = conversion((text: string) => TimeUtil.microsFromString(text));
  static readonly microTimeToMicroString = conversion((micros: number) => TimeUtil.microsToMicroString(micros));
  static readonly stringToDayStartTime = conversion((text: string) => TimeUtil.dayStart(text));
  static readonly stringToDayEndTime = conversion((text: string) => TimeUtil.dayEnd(text));
  static readonly stringToNumberArray = conversion((text: string) => (text ? text.split(',').map(Number) : []));
  /** PostgreSQL refuses texts that hold a NUL character. */
  static readonly toValidUtf8 = conversion((text: string) => text.replaceAll('\0', ''));
  static readonly capitalize = conversion(capitalizeFirstLetter);
  static readonly fromVersion = conversion(versionText);

  /** Expects all three numbers; one that the text lacks stays absent. */
  static readonly toVersion = conversion((text: string): VersionNumbers => {
    const [major, minor, release] = text.split('.').map(Number);
    return { major, minor, release };
  });

  /** The form of a device's firmware-version parameter: the release day since 2000, a comma and the version. */
  static readonly fromFirmwareVersion = conversion(
    ({ version, releaseDate }: { version: Partial<VersionNumbers>; releaseDate: string }) =>
      `${TimeUtil.daysSince2000(releaseDate)},${versionText(version)}`,
  );

  /** The bytes of a typed array, sharing its storage. */
  static readonly toBuffer = conversion((array: ArrayBufferView) =>
    Buffer.from(array.buffer, array.byteOffset, array.byteLength),
  );

  /** Converts a present value and hands an absent one back. */
  static do<From, To>(value: From, convert: (value: NonNullable<From>) => To): To | Extract<From, Absent>;
  static do(value: unknown, convert: (value: NonNullable<unknown>) => unknown): unknown {
    return value == null ? value : convert(value);
  }

  /** Removes the fields that hold null or nothing, in place. */
  static deleteEmpty<Fields extends object>(record: Fields): WithoutEmpty<Fields>;
  static deleteEmpty(record: Record<string, unknown>): object {
    for (const key in record) {
      if (record[key] == null) delete record[key];
    }
    return record;
  }

  static deleteKey<Fields extends object>(record: Fields, ...keys: (keyof Fields)[]): void {
    for (const key of keys) delete record[key];
  }

  /** Removes the fields that hold an empty list, except the spared ones. */
  static deleteEmptyArray<Fields extends object>(record: Fields, ...spared: (keyof Fields)[]): void {
    for (const key in record) {
      const value = record[key];
      if (Array.isArray(value) && value.length === 0 && !spared.includes(key)) delete record[key];
    }
  }

  /** SQLite delivers truth values as 0 and 1. Every other value stays as it is. */
  static numberToBoolean<Value>(value: Value): Exclude<Value, 0 | 1> | boolean;
  static numberToBoolean(value: unknown): unknown {
    return value === 0 || value === 1 ? value === 1 : value;
  }

  static toArray<Element>(value: Element | Element[]): Element[] {
    return Array.isArray(value) ? value : [value];
  }

  /** The first element for each value of the field. */
  static toUniqueByKey<Element>(list: readonly Element[], key: keyof Element): Element[] {
    const seen = new Set<unknown>();
    return list.filter((element) => !seen.has(element[key]) && seen.add(element[key]));
  }

  /** A new array with a copy of the bytes, which therefore need not be aligned. */
  static toTypedArray<Typed extends ArrayBufferView>(
    bytes: Uint8Array,
    type: { new (length: number): Typed; BYTES_PER_ELEMENT: number },
    elementSize = type.BYTES_PER_ELEMENT,
  ): Typed {
    const array = new type(Math.floor(bytes.length / elementSize));
    new Uint8Array(array.buffer).set(bytes.subarray(0, array.byteLength));
    return array;
  }
}

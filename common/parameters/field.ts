/** The byte of which a field that holds no value consists. */
export const NOT_CONFIGURED = 0xff;

/** How the failure begins when a number is too large or too small for its bytes. */
export const UNSTORABLE_NUMBER = 'stored value must be';

/** Wider integers would lose digits in a number. */
const MAX_WIDTH = 6;

/** A part of a field, which has to lie inside it. */
export function slice(field: Uint8Array, position: number, width: number): Uint8Array {
  if (position < 0 || position + width > field.length) {
    throw `value does not fit the ${field.length} bytes of the parameter`;
  }
  return field.subarray(position, position + width);
}

function valueCount({ length }: Uint8Array): number {
  if (length < 1 || length > MAX_WIDTH) throw `a number takes 1 to ${MAX_WIDTH} bytes, not ${length}`;
  return 2 ** (8 * length);
}

function writeWithin(bytes: Uint8Array, value: number, lowest: number): Uint8Array {
  const count = valueCount(bytes);
  const highest = lowest + count - 1;
  if (!(value >= lowest && value <= highest)) throw `${UNSTORABLE_NUMBER} ${lowest} to ${highest}, not ${value}`;
  const bits = (Math.trunc(value) + count) % count;
  bytes.set(Array.from(bytes, (_, index) => Math.floor(bits / 256 ** index) % 256));
  return bytes;
}

// All integers are little-endian and as wide as the bytes given. Writing drops a fraction.

export const writeUnsigned = (bytes: Uint8Array, value: number) => writeWithin(bytes, value, 0);
export const writeSigned = (bytes: Uint8Array, value: number) => writeWithin(bytes, value, -valueCount(bytes) / 2);

export function readUnsigned(bytes: Uint8Array): number {
  return bytes.reduceRight((value, byte) => value * 256 + byte, 0) % valueCount(bytes);
}

export function readSigned(bytes: Uint8Array): number {
  const value = readUnsigned(bytes);
  return value < valueCount(bytes) / 2 ? value : value - valueCount(bytes);
}

export function floatView(field: Uint8Array): DataView {
  const { buffer, byteOffset, length } = slice(field, 0, 4);
  return new DataView(buffer, byteOffset, length);
}

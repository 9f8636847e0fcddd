/*
 * Pins the stored bytes of the parameter types and the texts they read back as. One table sends
 * each text through `Code.do` and its expected bytes through `ParameterService.parse`, so the two
 * directions are checked independently of each other. A second table holds the texts that must be
 * refused, and the last tests cover fields that cannot be decoded and the display of ranges.
 */
import { expect, test } from 'vitest';
import type { ParameterValueType } from '../records/enumerations/catalogue';
import { Code } from './code';
import { ParameterService } from './parameter.service';
import { ParseRange } from './parse-range';
import type { Coding } from './value-types';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const parse = (coding: Coding, bytes: string) => ParameterService.parse(coding, Buffer.from(bytes, 'hex'));

// Each row gives type, text, stored bytes and options. `reads` is needed only where the text does
// not survive the trip, as when a fraction is dropped or a string is cut. 281474976710654 is the
// largest value of six bytes that is not all 0xff, the mark for no value. The TIME_ZONE row shows
// that a given offset has no effect on that type: -4 is stored as 124, which is -4 + 128.
test.each<[ParameterValueType, string | undefined, string, { reads?: string; factor?: number; offset?: number }?]>([
  ['UNSIGNED_INT', '300', '2c01'],
  ['UNSIGNED_INT', '281474976710654', 'feffffffffff'],
  ['UNSIGNED_INT', '1e3', 'e803', { reads: '1000' }],
  ['UNSIGNED_INT', '2.0', '02', { reads: '2' }],
  ['UNSIGNED_INT', '5-3', '05', { reads: '5' }],
  ['UNSIGNED_INT', '33', '1e', { factor: 1.1 }],
  ['UNSIGNED_INT', undefined, 'ffff'],
  ['CALIBRATION_MATRIX', undefined, 'ffff'],
  ['FLAGS', '65535', 'ffff'],
  ['RANGE', '-3', '07', { offset: -10 }],
  ['TIME_SPAN', '86400000', '18', { factor: 3_600_000 }],
  ['TIME_SPAN', '1500', '01', { factor: 1000, reads: '1000' }],
  ['TIME_ZONE', '-4', '7c', { offset: 5 }],
  ['SIGNED_INT', '-10', 'f6ff'],
  ['SIGNED_INT', '-1', 'ff'],
  ['FLOAT', '1.5', '0000c03f'],
  ['FLOAT', '0.1', 'cdcccc3d', { reads: '0.10000000149011612' }],
  ['STRING', 'A\0B', '41004200'],
  ['STRING', 'Aä', '4100', { reads: 'A' }],
  ['PHONE', '+4915123456789', '2b3439313531323334353637383900'],
  ['DATE', '9132', '190101'],
  ['DATE', '93501', 'ff0c1f'],
  ['DATE_TIME_AND_UNSIGNED_INT', '1000,10', 'e80300000a00', { factor: 2, reads: '1000,20' }],
  ['DATE_AND_VERSION_1_1_1', '9132,4.1.5', '190101040105'],
  ['IP_ADDRESS', '192.168.1.20', '1401a8c0'],
  ['VERSION_2_2', '3.7', '07000300'],
  ['VERSION_2_1_1', '4.1.5', '05010400'],
  ['HEX', 'AB1', 'ab00', { reads: 'ab00' }],
  ['HEX', 'abcdef', 'abcd', { reads: 'abcd' }],
  ['HEX_DOT', '62.f8.47.15', '62f84715'],
  ['VHF_PATTERN', '1,20,1520', '01141e', { reads: '1,20,1500' }],
  ['LIST_UNSIGNED_INT_2', '1,65535,2', '0100ffff0200ffff'],
  ['LIST_UNSIGNED_INT_4', '41003', '2ba00000ffffffff'],
  ['LIST_DATE_TIME_AND_HEX_8', '100,0A0B0C0D', '640000000a0b0c0dffffffffffffffff', { reads: '100,0a0b0c0d' }],
  ['GLOBALSTAR_ESN', '200-1234567', '87d612c8', { reads: '-56-1234567' }],
])('%s %j is stored as %s and read back', (value, text, bytes, { reads = text, ...scale } = {}) => {
  // Two hex digits make a byte, so the expected bytes also set the length of the field.
  const coding = { value, length: bytes.length / 2, ...scale };
  expect(hex(Code.do(coding, text))).toBe(bytes);
  // For an undefined text `reads` is undefined as well, so those rows check that a field of 0xff
  // reads as no value.
  expect(parse(coding, bytes)).toBe(reads);
});

// Several rows sit just past a limit. Day 93502 falls in 2256, whose year would be stored as 256,
// and day -1 falls in 1999. A period of 12800 makes 256 steps, and a fifth item of two bytes needs
// ten bytes where there are eight. The second phone number is one digit short.
test.each<[ParameterValueType | undefined, number, string | undefined, string | RegExp]>([
  ['FLAGS', 2, undefined, 'invalid input'],
  ['UNSIGNED_INT', 1, ' 1', 'not a number'],
  ['UNSIGNED_INT', 1, '1E1', 'not a number'],
  ['UNSIGNED_INT', 1, '+-5', 'not a number'],
  ['UNSIGNED_INT', 1, '2.5', 'not a integer'],
  ['UNSIGNED_INT', 1, '300', /must be 0 to 255/],
  ['UNSIGNED_INT', 7, '1', /1 to 6 bytes/],
  ['SIGNED_INT', 1, '128', /must be -128 to 127/],
  ['FLOAT', 4, '1e39', 'value out of range'],
  ['FLOAT', 3, '1', /does not fit/],
  ['PHONE', 20, '015123456789', 'invalid phone number'],
  ['PHONE', 20, '+491512345678', 'invalid phone number'],
  ['DATE', 3, '-1', /must be 0 to 255/],
  ['DATE', 3, '93502', /must be 0 to 255/],
  ['IP_ADDRESS', 4, '1.2.3', 'not a number'],
  ['HEX', 4, '12g4', 'not a number'],
  ['HEX_DOT', 4, '12.3x', 'not a number'],
  ['VHF_PATTERN', 3, '1,20,12800', /must be 0 to 255/],
  ['LIST_UNSIGNED_INT_2', 8, '1,2,3,4,5', /does not fit/],
  ['LIST_DATE_TIME_AND_HEX_8', 16, '100', 'not a number'],
  ['CALIBRATION_BIAS', 12, '1', /^not yet implemented: CALIBRATION_BIAS$/],
  [undefined, 1, '1', 'no valueType, possibly obsolete Parameter. {"length":1}'],
])('%s of %i bytes refuses %j', (value, length, text, message) => {
  expect(() => Code.do({ value, length }, text)).toThrow(message);
});

// The closing dot belongs to the decoder's message; the encoder's message for the same type has
// none.
test('a field of the wrong length or of a calibration type is not decoded', () => {
  expect(() => parse({ value: 'UNSIGNED_INT', length: 4 }, '010203')).toThrow('invalid byteArray length');
  expect(() => parse({ value: 'CALIBRATION_BIAS', length: 1 }, '01')).toThrow('not yet implemented: CALIBRATION_BIAS.');
});

// 168 hours times the factor of 3600000 give 604800000. An open range of one byte ends at raw 254,
// shown as 126, because 255 means no value. For the same reason 255 in a list is shown as
// undefined.
test('ranges are shown in display values, and reach to the end of the field where they are open', () => {
  const hours = { value: 'TIME_SPAN', length: 1, factor: 3_600_000 } as const;
  expect(ParseRange.do(hours, { min: 0, max: 168 })).toEqual({ min: '0', max: '604800000' });
  expect(ParseRange.do({ value: 'TIME_ZONE', length: 1 })).toEqual({ min: '-128', max: '126' });
  expect(ParseRange.do({ value: 'ENUMERATION', length: 1 }, { list: [1, 255] })).toEqual({ list: ['1', undefined] });
});

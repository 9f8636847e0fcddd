/*
 * Checks the conversions between device, stored and displayed forms with fixed inputs, mostly at
 * the edges where rounding, time zones, absent values or memory alignment could change a result.
 */
import { expect, test } from 'vitest';
import { ConvertUtil } from './convert.util';
import { SortUtil } from './sort.util';
import { TimeUtil } from './time.util';

test('device times count whole seconds since 2000, rounded down', () => {
  // The second time lies 500 ms before 2000, so rounding down gives -1 where cutting off the
  // fraction would give 0.
  const texts = ['2000-01-01T00:00:00.999Z', '1999-12-31T23:59:59.500Z'];
  expect(texts.map((text) => TimeUtil.to2000Seconds(Date.parse(text)))).toEqual([0, -1]);
  // 24 years of 365 days plus the 6 leap days from 2000 to 2020 make 8766. The fourth part of the
  // version is dropped.
  const firmware = { version: ConvertUtil.toVersion('2.368.8.1'), releaseDate: '2024-01-01T00:00:00.000Z' };
  expect(ConvertUtil.fromFirmwareVersion(firmware)).toBe('8766,2.368.8');
});

test.each([
  [1_700_000_000_123_456, '2023-11-14T22:13:20.123456Z'],
  [1_700_000_000_999_007, '2023-11-14T22:13:20.999007Z'],
  [1_700_000_000_123_000, '2023-11-14T22:13:20.123Z'],
])('%i microseconds are %s and back', (micros, text) => {
  // Whole milliseconds print three decimals, others six, so the trailing 007 must keep its zeros.
  expect(ConvertUtil.microTimeToMicroString(micros)).toBe(text);
  expect(ConvertUtil.stringToMicroTime(text)).toBe(micros);
});

test('days and months have UTC bounds', () => {
  // 23:30 at -02:00 is already 01:30 UTC on the next day.
  expect(ConvertUtil.stringToDayStartTime('2024-03-05T23:30:00-02:00')).toBe(Date.parse('2024-03-06T00:00:00Z'));
  expect(ConvertUtil.stringToDayEndTime('2024-03-05')).toBe(Date.parse('2024-03-05T23:59:59.999Z'));
  expect(TimeUtil.end(2024, 2)).toBe('2024-02-29T23:59:59.999Z');
});

test('absent values pass through, and zero is not absent', () => {
  expect([null, undefined, 0].map((time) => ConvertUtil.timeToDateString(time))).toEqual([
    null,
    undefined,
    '1970-01-01',
  ]);
  // An empty text is present and gives an empty list, while the gap between two commas becomes 0.
  expect(['', '3,,5'].map((text) => ConvertUtil.stringToNumberArray(text))).toEqual([[], [3, 0, 5]]);
  expect(ConvertUtil.deleteEmpty({ a: null, b: undefined, c: false, d: [] })).toStrictEqual({ c: false, d: [] });
});

test('a part of a typed array survives storage at an unaligned address', () => {
  const bytes = ConvertUtil.toBuffer(new Float64Array([1, 2.5, -3]).subarray(1));
  // The extra byte in front moves the numbers off an 8-byte boundary, where a direct
  // `Float64Array` view would throw.
  const stored = Buffer.concat([Buffer.of(0), bytes]).subarray(1);
  expect(ConvertUtil.toTypedArray(stored, Float64Array)).toEqual(new Float64Array([2.5, -3]));
});

test('shares sort by role, then by address', () => {
  const roles = { e: 'ANIMAL_READER', b: 'READER', d: 'OWNER', a: 'READER', c: 'DATA_MANAGER' };
  const shares = Object.entries(roles).map(([userEmail, role]) => ({ userEmail, role }));
  expect(SortUtil.shares(shares).map((share) => share.userEmail)).toEqual(['d', 'c', 'a', 'b', 'e']);
});

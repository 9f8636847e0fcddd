/*
 * Pins the edge values at which the device helpers change their answer: the plausible time window,
 * the 32-bit visibility word, the offset of 128 between subsystem numbers, the board number that
 * separates two models, version order, and parameter access. The inputs are plain literals, with
 * no device or database behind them.
 */
import { expect, test } from 'vitest';
import type { UserAccess } from '#common/records/enumerations/catalogue';
import { UtilHardware } from './util.hardware';

// Both ends of the gap from 2003 to 2012 are covered. The last row lies an hour ahead, beyond the
// default tolerance of five minutes.
test.each([
  ['2000-01-01T00:00:00Z', false],
  ['2002-12-31T23:59:59Z', true],
  ['2003-01-01T00:00:00Z', false],
  ['2011-12-31T23:59:59Z', false],
  ['2012-01-01T00:00:00Z', true],
  [new Date(Date.now() + 3_600_000).toISOString(), false],
])('%s is a valid acquisition time: %s', (time, isValid) => {
  expect(UtilHardware.isValidAcquisitionTime(Date.parse(time))).toBe(isValid);
});

test('the visibility word has 32 bits and may come as text', () => {
  // 2147483649 is 2^31 + 1, so just bits 0 and 31 are set. Without the range check, 32 would wrap
  // round to bit 0 and -1 to bit 31.
  expect([0, 1, 31, 32, -1].filter((bit) => UtilHardware.isSubsystemVisible(bit, '2147483649'))).toEqual([0, 31]);
  expect(UtilHardware.toUserSubsystemVisibility('0')).toBeUndefined();
});

test('subsystem identifiers on the wrong side of 128 are refused', () => {
  expect(UtilHardware.toUserSubsystem(128)).toBe(256);
  expect(() => UtilHardware.toUserSubsystem(129)).toThrow('factory subsystem identifier is > 128');
  expect(() => UtilHardware.toFactorySubsystem({ subsystem: 127 })).toThrow('user subsystem identifier is < 128');
});

test('the board tells Birch from Larch, but only between exactly these two', () => {
  const types = [{ name: 'Orbeth Larch' }, { name: 'Orbeth Birch' }];
  expect([6, 7].map((pcb) => UtilHardware.findLarchOrBirch(types, pcb))).toEqual(types.toReversed());
  expect(UtilHardware.findLarchOrBirch([...types, { name: 'Other' }], 6)).toBeUndefined();
});

test('versions compare as numbers, the newest first', () => {
  // The releases 11, 10 and 18 run against the minor numbers, so the minor must outrank them.
  const versions = [9, 10, 2].map((minor) => ({ major: 1, minor, release: 20 - minor }));
  expect(versions.sort(UtilHardware.versionSortNumber).map(({ minor }) => minor)).toEqual([10, 9, 2]);
});

test('access and subsystem decide which parameters a user sees and writes', () => {
  const rows: [id: string, access: UserAccess, subsystemId: string][] = [
    ['writable', 'WRITE_LOCAL', 'shown'],
    ['readable', 'READ_REMOTE', 'shown'],
    ['secret', 'NONE', 'shown'],
    ['hidden', 'WRITE_REMOTE', 'other'],
  ];
  const telemetry = rows.map(([id, , subsystemId]) => ({
    parameter: { id, identifier: 1, subsystemId, write: true },
    isUserData: true,
  }));
  const configs = new Map(rows.map(([id, userAccess]) => [id, { userAccess, toDto: () => ({ parameterId: id }) }]));

  expect(UtilHardware.filterVisibleParameter(telemetry, ['shown'], configs)).toEqual(telemetry.slice(0, 2));
  // This holds only while `Lib.isAdmin` is false; an administrator would get all four
  // configurations.
  expect(UtilHardware.filterWriteableParameter(telemetry, ['shown'], configs)).toEqual([{ parameterId: 'writable' }]);
});

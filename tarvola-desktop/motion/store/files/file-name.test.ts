/*
 * Checks that file names survive being built and parsed again, and that each malformed name is
 * refused with its own reason.
 */
import { expect, test } from 'vitest';
import { getName, parseName } from './file-name';

/**
 * A whole second, because names carry no milliseconds and the round trip would lose them.
 */
const readTime = Date.parse('2024-01-01T23:59:59Z');

test.each([
  ['ACC_Collar12345_20240101235959.binv2', { dataType: 'ACC', collarId: 12345, readTime, isV2: true, exported: false }],
  ['MAG_Collar7_20240101235959x.bin', { dataType: 'MAG', collarId: 7, readTime, isV2: false, exported: true }],
] as const)('%s is built and read back', (name, parts) => {
  expect(getName(parts, parts.exported)).toBe(name);
  expect(parseName(name)).toEqual(parts);
});

// Several expected texts stop before the example name, since toThrow accepts a part of the
// message.
test.each([
  ['GPS_Collar1.bin', 'needs to start with ACC or MAG e.g. ACC_Collar12345.binv2'],
  ['ACCX_Collar1.bin', 'needs to start with ACC or MAG'],
  ['ACC-Collar1.bin', 'needs to be separated by underscore e.g. ACC_Collar12345_20240101235959.binv2'],
  ['ACC_Collar1_2024010123595.bin', 'invalid date length'],
  ['ACC_Collar1_2024o101235959.bin', 'invalid date e.g.'],
  ['ACC_Collar1.bin.zst', 'needs to end with bin or binv2 e.g. ACC_Collar12345.binv2'],
  ['ACC_Collar_20240101235959.bin', 'needs Collar Id'],
  ['ACC_Collar1e3.bin', 'invalid Collar Id'],
])('%s is refused', (name, reason) => {
  expect(() => parseName(name)).toThrow(`wrong filename: ${reason}`);
});

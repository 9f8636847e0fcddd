/*
 * Checks readKpfFile against files that are built in memory: intact ones, records with a few
 * changed bytes, files that must be refused and files with generated damage. The record helper
 * makes one valid record and the file helper puts a header before a list of them. Both create new
 * buffers on each call, so a case can alter its bytes without affecting another.
 */
import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import { damagedBytes } from '#common/testing/damage';
import { expectResultOrClearError, generated } from '#common/testing/generated-cases';
import { readKpfFile } from './kpf-file';

/** A validated 3D fix at 52.5° N, 13.4° E, about 50 m up, on 2021-05-06 at 07:08:09. */
function record(change: (bytes: Buffer) => void = () => {}, size = 33): Buffer {
  const bytes = Buffer.alloc(size);
  // The record counts whole seconds from a starting point that lies 946,684,800 seconds after the
  // Unix epoch. Date.parse gives milliseconds, hence the division.
  bytes.writeUInt32BE(Date.parse('2021-05-06T07:08:09Z') / 1000 - 946_684_800);
  // The x, y and z axes land at offsets 4, 8 and 12, each as a signed big-endian number of four
  // bytes.
  [3_785_071, 901_731, 5_036_905].forEach((metres, axis) => bytes.writeInt32BE(metres, 4 + 4 * axis));
  bytes.set([0b0011_0100, 7, 0x4b, 0x07, 255], 16);
  bytes.set([0, 180, 150, 120], 29);
  // Runs last, so a case can overwrite any of the bytes set above.
  change(bytes);
  return bytes;
}

function file(records: Buffer[], { collarId = 12, dataType = 1, signature = 0x5a5a5a5a } = {}): Buffer {
  // The header's own numbers are little-endian, unlike those in the records. Bytes that are not
  // set here stay 0.
  const header = Buffer.alloc(78);
  header.writeUInt32LE(collarId);
  header.writeUInt32LE(signature, 4);
  header[24] = dataType;
  return Buffer.concat([header, ...records]);
}

test.each([
  { dataType: 1, size: 33 },
  { dataType: 2, size: 85 },
])('reads whole records of $size bytes', ({ dataType, size }) => {
  // The last buffer is one byte short of a record and must be ignored. With 33-byte records, 98
  // bytes follow the header, which makes two whole records. The collar id of 0 sends the reader to
  // the file name, where it finds 42 before it would use the fallback of 7.
  const bytes = file([record(undefined, size), record(undefined, size), Buffer.alloc(size - 1)], {
    collarId: 0,
    dataType,
  });
  const position = {
    idDevice: 42,
    acquisitionTime: '2021-05-06T07:08:09.000Z',
    scts: 'stamp',
    originCode: 'COLLAR',
    ecefX: 3_785_071,
    ecefY: 901_731,
    ecefZ: 5_036_905,
    fixType: 'THREE_D_FIX_VALIDATED',
    mortalityStatus: 'NOTHING_DETECTED',
    mainVoltage: 3.6,
    backupVoltage: 3,
    isValid: true,
    latitude: 52.50001,
    longitude: 13.4,
    altitude: 50,
    dop: 1.4,
    temperature: 17,
    ch01SatId: 9,
    ch01SatCnr: 38,
    ch03SatId: 31,
    ch03SatCnr: 50,
    satCount: 2,
  };
  // The strict comparison also proves that channels without a satellite, such as the second, leave
  // no keys behind, not even undefined ones.
  expect(readKpfFile(bytes, { fileName: 'COLLAR-0042.kpf', deviceIdFallback: 7, scts: 'stamp' })).toStrictEqual([
    position,
    position,
  ]);
});

test.each<[string, (bytes: Buffer) => void, object]>([
  [
    'a mortality code in the coordinates',
    (bytes) => {
      // The mortality code is spread over the top bit of byte 0 and the lowest bit of each
      // coordinate. The x value therefore loses its last bit and reads 3,785,070 instead of
      // 3,785,071, while the time stays the same.
      bytes[0] |= 0x80;
      bytes[7] |= 1;
      bytes[11] &= ~1;
      bytes[15] |= 1;
    },
    { mortalityStatus: 'MORTALITY_NO_RADIUS', acquisitionTime: '2021-05-06T07:08:09.000Z', ecefX: 3_785_070 },
  ],
  ['no fix', (bytes) => bytes.writeUInt8(0, 16), { fixType: 'NO_FIX', ecefX: 0, isValid: false }],
  [
    'an unknown fix code',
    (bytes) => bytes.writeUInt8(6, 16),
    { fixType: 'NO_FIX', latitude: 52.50001, isValid: false },
  ],
  ['no satellites', (bytes) => bytes.fill(255, 18, 29), { satCount: 0 }],
  ['an unset clock', (bytes) => bytes.writeUInt32BE(0), { isValid: false }],
  ['a time in the future', (bytes) => bytes.writeUInt32BE(0x7fffffff), { isValid: false }],
  ['a height in orbit', (bytes) => bytes.writeInt32BE(6_000_000, 12), { altitude: 20_000, isValid: false }],
])('a record with %s', (_name, change, fields) => {
  // Only the listed fields are compared, but the array must still hold exactly one position.
  expect(readKpfFile(file([record(change)]))).toMatchObject([fields]);
});

// The cases also pin the order of the checks: with neither a collar id nor a known data type, the
// missing id is reported. The first buffer is one byte short of the 78-byte header.
test.each([
  [Buffer.alloc(77), 'Invalid KPF file (a.kpf): file header is incomplete.'],
  [file([record()], { signature: 1 }), 'Invalid KPF file (a.kpf): unrecognized header signature.'],
  [file([record()], { collarId: 0, dataType: 7 }), 'Could not determine Collar ID from a.kpf.'],
  [file([record()], { dataType: 7 }), 'Invalid KPF file (a.kpf): unsupported data type (7).'],
  [file([Buffer.alloc(32)]), 'No position records found in a.kpf.'],
])('damaged file %# is refused', (bytes, message) => {
  expect(() => readKpfFile(bytes, { fileName: 'a.kpf' })).toThrow(message);
});

test('a file with any damage is read or refused', generated, () => {
  const files = fc.constantFrom(file([record(), record(), record()]), file([record(undefined, 85)], { dataType: 2 }));
  return expectResultOrClearError(damagedBytes(files), (bytes) => {
    for (const position of readKpfFile(bytes)) {
      // A position may lack coordinates, and the default of 0 lets it pass the range check.
      const { latitude = 0, longitude = 0 } = position;
      // A value that could not be decoded has to be left out, not stored as undefined or NaN.
      expect(Object.values(position).filter((value) => value === undefined || Number.isNaN(value))).toEqual([]);
      expect(Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180).toBe(true);
    }
  });
});

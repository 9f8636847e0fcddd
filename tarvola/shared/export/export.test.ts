/*
 * Checks the quoting of CSV cells and the cleaning of file names.
 */
import { expect, test } from 'vitest';
import { csvCell } from './csv-cell';
import { fileNameTimestamp } from './download';
import { telemetryFileName } from './json-export';

// The separator under test is a semicolon, so a comma needs no quotes. Zero must stay visible,
// while null becomes empty.
test.each([
  ['a;b', '"a;b"'],
  ['a,b', 'a,b'],
  ['5" tag', '"5"" tag"'],
  ['a\nb', '"a\nb"'],
  [0, '0'],
  [null, ''],
])('%j is written as %j', (value, cell) => {
  expect(csvCell(value, ';')).toBe(cell);
});

test('file names hold only safe characters', () => {
  expect(telemetryFileName('../Collar #', 7)).toBe('Telemetry-Collar7');
  expect(fileNameTimestamp(new Date('2026-01-02T03:04:05.678Z'))).toBe('2026-01-02T03-04-05Z');
});

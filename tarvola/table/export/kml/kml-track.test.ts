/*
 * Joins the track generator's pieces into one text, parses it and compares what CSS selectors find
 * in it. Positions are built from an hour and optional coordinates, so the hour in a result tells
 * which position it came from.
 */
import { expect, test } from 'vitest';
import { kmlTrackPieces } from './kml-track';

const fix = (hour: number, latitude?: number, longitude?: number) => ({
  latitude,
  longitude,
  acquisitionTime: `2021-05-06T0${hour}:08:09Z`,
});

const buildKmlTrack = (...args: Parameters<typeof kmlTrackPieces>) => [...kmlTrackPieces(...args)].join('');

function reader(text: string) {
  const kml = new DOMParser().parseFromString(text, 'application/xml');
  // DOMParser reports malformed markup as a parsererror element instead of throwing, so without
  // this check the selectors would merely find nothing.
  expect(kml.querySelector('parsererror')).toBeNull();
  return (selector: string) => [...kml.querySelectorAll(selector)].map((element) => element.textContent);
}

test('numbers the positions that have coordinates and joins them', () => {
  // The second position has no coordinates, so the one of hour 3 becomes Fix #2. A longitude of 0
  // still counts as a coordinate.
  const positions = [{ ...fix(1, 52.5, 13.4), altitude: 35 }, fix(2), fix(3, 52.6, 13.5), fix(4, 52.7, 0)];
  const texts = reader(buildKmlTrack(positions, 12, 'ff8000', ''));

  expect(texts('#FirstFix IconStyle color, #LastFix IconStyle color')).toEqual(['FF0080ff', 'FF0000FF']);
  expect(texts('Document > Placemark coordinates')).toEqual(['13.4000000,52.5000000,35', '0,52.7,0']);
  expect(texts('Folder Placemark > name')).toEqual(['Fix #1', 'Fix #2', 'Fix #3', 'Fix 1 to Fix 2', 'Fix 2 to Fix 3']);
  // The zero longitude turns padding off for both ends of its segment, so 13.5 stays short there.
  expect(texts('#Tracks coordinates')).toEqual([
    '13.5000000,52.6000000,0 13.4000000,52.5000000,35',
    '0,52.7,0 13.5,52.6,0',
  ]);
  expect(texts('#Tracks when')).toEqual(['2021-05-06T03:08:09.000Z', '2021-05-06T04:08:09.000Z']);
  expect(texts('Placemark description')[1]).toMatch(/Collar 12 - Fix #2.*06-05-2021.*03:08:09/);
});

test('values cannot break out of a balloon', () => {
  const texts = reader(buildKmlTrack([{ ...fix(1, 1, 1), fixType: ']]><script>' }], 12));
  expect(texts('Placemark description')[0]).not.toContain('<script>');
});

test('no coordinates give no document', () => {
  expect(buildKmlTrack([fix(1)], 12)).toBe('');
});

// @vitest-environment jsdom
import { gpx, kml } from '@tmcw/togeojson';
import { expect, test } from 'vitest';
import type { DeadReckoningSettings } from '../config/dead-reckoning.config';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { ArrayUtil } from '../foundation/array.util';
import { entries, fixAt, turningBy } from '../testing/straight-path';
import { pointsOf } from '../testing/use-walk';

const HOURS = 40;
/**
 * The fixes lie an hour apart, each 100 m further north than the one before: 41 fixes and 40
 * segments.
 */
const fixes = ArrayUtil.index(HOURS + 1).map((hour) => fixAt(60 * hour, [0, 100 * hour]));
/**
 * Each hour has two entries: a step of 30 east and 40 north within the first minute, which is 50
 * m, then 30 back west and 60 north until the next fix. They sum to exactly 100 m north, so the
 * correction has nothing left to close.
 */
const datas = ArrayUtil.index(HOURS).map((hour) => entries([60 * hour + 1, 30, 40], [60 * hour + 60, -30, 60]));
const correct = (config: DeadReckoningSettings) => DeadReckoningEndpoint.correct(fixes, datas, turningBy(0), config);

function parse(text = ''): Document {
  const document = new DOMParser().parseFromString(text, 'text/xml');
  // DOMParser does not throw on broken XML; it returns a document that holds a parsererror
  // element.
  expect(document.querySelector('parsererror')).toBeNull();
  return document;
}

test('point records hold Unix times, and statistics unless those are only wanted at the fixes', async () => {
  const first = async (config: DeadReckoningSettings, fields: number) => {
    const { bin = [] } = await correct(config);
    // Two entries of 8 bytes for each field: 48 bytes with 3 fields, 176 with 11.
    expect(bin[0].coordinates).toHaveLength(2 * 8 * fields);
    return pointsOf(bin[0], fields)[0];
  };
  expect((await first({}, 3)).time).toBe(1_704_067_260_000);
  expect((await first({ stats: { enabled: true } }, 11)).rest.slice(0, 2)).toEqual([
    expect.closeTo(50),
    expect.closeTo(50 / 60),
  ]);
  // The first point lies between two fixes, so it has no statistics here and each of the 8 fields
  // is packed as 0.
  expect((await first({ stats: { enabled: true, onlyAtGps: true } }, 11)).rest).toEqual(Array(8).fill(0));
});

test('a reader finds the whole track in the GPX, and the layers of each window in the KML', async () => {
  const output = await correct({
    correct: { uncorrected: { enabled: true } },
    output: { gpx: true, kml: { enabled: true } },
  });
  const [track] = gpx(parse(output.gpx)).features;
  expect(track.properties).toMatchObject({ name: 'deadReckoning', type: 'running' });
  // The starting fix and two entries for each hour.
  expect(track.geometry).toHaveProperty('coordinates.length', 1 + 2 * HOURS);

  const windows = output.kml ?? [];
  // The windows hold 16, 16 and 8 segments, so their middles lie 8, 24 and 36 hours after the
  // start.
  expect(windows.map(({ date }) => date)).toEqual(
    ['01T08', '02T00', '02T12'].map((hour) => `2024-01-${hour}:00:00.000Z`),
  );
  const layers = kml(parse(windows[2].data)).features.map(
    ({ properties, geometry }) => `${properties?.['name']} ${geometry?.type}`,
  );
  // The last window has 8 segments, hence 9 fixes and 8 uncorrected lines, but a single corrected
  // line.
  expect(layers).toEqual([
    'deadReckoningPath LineString',
    ...Array(9).fill('usedPositions Point'),
    ...Array(8).fill('uncorrectedDeadReckoningPath LineString'),
  ]);
});

test('GeoJSON lines carry the statistics of their segment, and an evaluation adds its own layers', async () => {
  const { geoJson = [], result = [] } = await correct({
    stats: { enabled: true },
    output: { result: true, geoJson: { enabled: true, gpsPoints: false } },
  });
  expect(Object.keys(geoJson[0].data)).toEqual(['drPath', 'gpsPath', 'uncorrectedDrPath']);
  // Only the first entry counts as movement: the second covers 67 m in 59 minutes, far too slow.
  expect(geoJson[0].data.drPath?.[0]).toMatchObject({
    type: 'Feature',
    geometry: {
      type: 'LineString',
      coordinates: [[0, 0], expect.anything(), [expect.closeTo(0, 8), expect.closeTo(fixes[1].latitude, 8)]],
    },
    properties: {
      duration: 3600,
      maxSpeed: expect.closeTo(50 / 60),
      movement: { duration: 60, distance: expect.closeTo(50) },
    },
  });

  const evaluation = await DeadReckoningEndpoint.evaluate([...fixes, fixAt(1, [30, 44])], result, {
    geoJson: {},
    kml: { gpsPath: '' },
  });
  // After one minute the path is at 30 east and 40 north, so the extra fix at 30 and 44 misses it
  // by 4 m.
  expect(evaluation.cost).toBeCloseTo(4);
  // The 17 fixes of the first 16 segments and the extra one.
  expect(evaluation.geoJson?.[0].data.evaluatePoints?.features).toHaveLength(18);
  const names = kml(parse(evaluation.kml?.[0].data)).features.map(({ properties }) => properties?.['name']);
  expect(names).toEqual(['allPositions', 'evaluatePositions', 'deadReckoningPath']);
});

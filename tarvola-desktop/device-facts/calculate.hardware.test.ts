/*
 * Pins down the position calculations with tables of inputs and expected values: UTM coordinates,
 * altitude from earth-centred coordinates, and the facts derived for a whole fix. The comparisons
 * of objects check only the fields that a case lists.
 */
import { expect, test } from 'vitest';
import { CalculateHardware, type PositionRecord } from './calculate.hardware';
import { toUtm } from './utm';

/**
 * Months count from 0, so this is 20 March, when day and night are about equally long.
 */
const noon = Date.UTC(2024, 2, 20, 12);

// Longitude 3 is the middle of zone 31, hence the easting of 500,000. Longitude 180 would compute
// to zone 61, but belongs to 60.
test.each([
  [0, 3, { utmZone: 31, utmEasting: 500_000, utmNorthing: 0, utmLetter: 'N' }],
  [0, 0, { utmZone: 31, utmEasting: 166_021 }],
  [48.8566, 2.3522, { utmZone: 31, utmEasting: 452_483, utmNorthing: 5_411_717, utmLetter: 'U' }],
  [-33.9249, 18.4241, { utmZone: 34, utmEasting: 261_882, utmNorthing: 6_243_182, utmLetter: 'H' }],
  [85, 180, { utmZone: 60, utmLetter: 'X' }],
  [-85, -180, { utmZone: 1, utmLetter: 'C' }],
])('UTM of %d, %d', (latitude, longitude, utm) => {
  expect(toUtm(latitude, longitude)).toMatchObject(utm);
});

test.each([
  [6378137 + 123.9, 123],
  [6378137 - 0.5, -1],
  [6378137 - 25_000, -20_000],
  [999_999, undefined],
])('a point %d m from the centre has the altitude %s', (y, altitude) => {
  expect(CalculateHardware.ecefToWgs84(0, y, 0)?.altitude).toBe(altitude);
});

// Each case overrides fields of a fix that is valid at noon. At longitude 170, 23:00 UTC is
// mid-morning by the sun, hence `BRIGHT`.
test.each<[PositionRecord, PositionRecord]>([
  [
    { altitude: 10_000, satChannels: '12,40;0,;,3;7,' },
    { isValid: true, satCount: 2, lightCondition: 'BRIGHT' },
  ],
  [{ altitude: 10_001 }, { isValid: false }],
  [{ longitude: 0 }, { isValid: false }],
  [{ fixType: 'TWO_GPS_SAT' }, { isValid: false }],
  [{ acquisitionTime: Date.UTC(2005, 0) }, { isValid: false }],
  [{ acquisitionTime: Date.UTC(2024, 2, 20, 18, 15) }, { lightCondition: 'TWILIGHT' }],
  [{ acquisitionTime: Date.UTC(2024, 2, 20, 18, 40) }, { lightCondition: 'DARK' }],
  [{ acquisitionTime: Date.UTC(2024, 2, 20, 23), longitude: 170 }, { lightCondition: 'BRIGHT' }],
  [{ acquisitionTime: Date.UTC(2024, 5, 21), latitude: 80 }, { lightCondition: 'UNKNOWN' }],
  [{ ecefX: 0, ecefY: 0, ecefZ: 0 }, { lightCondition: 'UNDEFINED' }],
])('a fix with %j gives %j', (fields, expected) => {
  const position: PositionRecord = {
    fixType: 'TWO_D_FIX',
    latitude: 0,
    longitude: 1,
    altitude: 0,
    acquisitionTime: noon,
    ...fields,
  };
  // The results are written into the record that is passed in.
  CalculateHardware.position(position);
  expect(position).toMatchObject(expected);
});

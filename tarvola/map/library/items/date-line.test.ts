import { expect, test } from 'vitest';
import { positionsList } from '../../testing/test-map';
import { acrossDateLine } from './date-line';

const track = (id: number, ...longitudes: number[]) =>
  positionsList(
    id,
    longitudes.map((longitude) => ({ latitude: -17, longitude })),
  );
const drawn = (...lists: ReturnType<typeof track>[]) =>
  acrossDateLine(lists).map(({ positions }) => positions.map(({ longitude }) => longitude));

test.each([
  { name: 'eastwards', longitudes: [179, -179, -178], expected: [179, 181, 182] },
  { name: 'westwards', longitudes: [-179, 179, 178], expected: [181, 179, 178] },
])('a track that crosses the date line $name goes on without a jump', ({ longitudes, expected }) => {
  expect(drawn(track(1, ...longitudes))).toEqual([expected]);
});

test('tracks on the far side are drawn beside one that crosses, and all others stay the same objects', () => {
  expect(drawn(track(1, 179, -179), track(2, -178, -177), track(3, 13))).toEqual([[179, 181], [182, 183], [13]]);
  const lists = [track(1, -120, -119), track(2, 100)];
  expect(acrossDateLine(lists)).toBe(lists);
  const crossing = [track(1, 179, -179)];
  expect(acrossDateLine(crossing)[0]).toBe(acrossDateLine(crossing)[0]);
});

import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { render, setInputs } from '#web/shared/testing/screen';
import { BaseMapComponent } from '../../base-map/base-map.component';
import { positionsList, supportMaps } from '../../testing/test-map';
import { MapService } from '../map.service';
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

test('a view that does not follow the positions still shows them, on whichever side of the date line it is', async () => {
  await supportMaps();
  const view = await render(BaseMapComponent, { userPreferences: {}, shouldResetMapZoom: false });
  const map = await vi.waitUntil(() => TestBed.inject(MapService).map);
  map.setView([-17, -179], 10);
  await setInputs(view, { mapPositions: [track(1, 178, 179)] });
  expect(map.getCenter().lng).toBe(-179);
  await setInputs(view, { mapPositions: [track(1, 179, -179)] });
  expect(map.getCenter().lng).toBe(181);
});

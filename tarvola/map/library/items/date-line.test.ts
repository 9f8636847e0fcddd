import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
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

test('tracks on both sides of the date line are drawn beside each other, and all others stay the same objects', () => {
  expect(drawn(track(1, 178, 179), track(2, -179))).toEqual([[178, 179], [181]]);
  expect(drawn(track(1, 179, -179), track(2, -178, -177), track(3, 13))).toEqual([[179, 181], [182, 183], [13]]);
  const lists = [track(1, -120, -119), track(2, 100)];
  expect(acrossDateLine(lists).every((list, index) => list === lists[index])).toBe(true);
  const crossing = [track(1, 179, -179)];
  expect(acrossDateLine(crossing)[0]).toBe(acrossDateLine(crossing)[0]);
});

test('tracks near the date line show on both sides of the map', async () => {
  await supportMaps();
  const view = await render(BaseMapComponent, { userPreferences: {}, shouldResetMapZoom: false });
  const service = TestBed.inject(MapService);
  const map = await vi.waitUntil(() => service.map);
  await setInputs(view, { mapPositions: [track(1, 179, -179), track(2, 178)] });
  const selectedAt = (longitude: number) => {
    service.setSelectedMapItem(undefined);
    map
      .setView([-17, longitude], 10)
      .fire('click', { latlng: L.latLng(-17, longitude), originalEvent: new MouseEvent('click') });
    return service.selectedMapItemId();
  };
  await vi.waitUntil(() => selectedAt(179));
  expect([181, -179, -181, 178, -182, 90].map(selectedAt)).toEqual([1, 1, 1, 2, 2, undefined]);
});

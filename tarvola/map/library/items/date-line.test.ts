/*
 * Checks that tracks and views near the date line stay in one piece, first on the plain functions
 * and then on a rendered map. The `track` helper builds a list from longitudes at one latitude,
 * and `drawn` reduces the joined result to longitudes again. The last test clicks on the map,
 * because the copies beside the world show only in what can be selected there.
 */
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { expect, test } from 'vitest';
import { eventually, render, setInputs } from '#web/shared/testing/screen';
import { BaseMapComponent } from '../../base-map/base-map.component';
import { positionsList, supportMaps } from '../../testing/test-map';
import { MapService } from '../map.service';
import { acrossDateLine, boundsAround } from './date-line';

const track = (id: number, ...longitudes: number[]) =>
  positionsList(
    id,
    longitudes.map((longitude) => ({ latitude: -17, longitude })),
  );
const drawn = (...lists: ReturnType<typeof track>[]) =>
  acrossDateLine(lists).map(({ positions }) => positions.map(({ longitude }) => longitude));

// Westwards, -179, 179, 178 is first followed as -179, -181, -182; since that goes west of -180,
// the whole track is turned by 360 to 181, 179, 178.
test.each([
  { name: 'eastwards', longitudes: [179, -179, -178], expected: [179, 181, 182] },
  { name: 'westwards', longitudes: [-179, 179, 178], expected: [181, 179, 178] },
])('a track that crosses the date line $name goes on without a jump', ({ longitudes, expected }) => {
  expect(drawn(track(1, ...longitudes))).toEqual([expected]);
});

test('a track keeps its place whatever else is shown, and its object', () => {
  expect(drawn(track(1, 178, 179), track(2, -179))).toEqual([[178, 179], [-179]]);
  const lists = [track(1, 179, -179), track(2, 100)];
  expect(acrossDateLine(lists)[0]).toBe(acrossDateLine(lists)[0]);
  expect(acrossDateLine(lists)[1]).toBe(lists[1]);
});

test('a view is of all tracks, as near to each other as the map can show them', () => {
  const shown = (...tracks: [west: number, east: number][]) => {
    const bounds = boundsAround(tracks.map(([west, east]) => L.latLngBounds([-17, west], [-16, east])));
    return [bounds.getWest(), bounds.getEast()];
  };
  // Moving the second part by 360 gives 181 to 182, so the union is 4 degrees wide instead of 358.
  expect(shown([178, 179], [-179, -178])).toEqual([178, 182]);
  expect(shown([149, 150], [-150, -146])).toEqual([149, 214]);
  expect(shown([179, 183], [-150, -149])).toEqual([179, 211]);
  expect(shown([-150, -134])).toEqual([-150, -134]);
  // The east end 226 is beyond 220, so the bounds move by -360 as a whole.
  expect(shown([179, 226])).toEqual([-181, -134]);
  // Across the line, these would lie closer together but end beyond the map.
  expect(shown([100, 101], [-120, -119])).toEqual([-120, 101]);
});

test('tracks near the date line show on both sides of the map', async () => {
  await supportMaps();
  const view = await render(BaseMapComponent, { userPreferences: {}, shouldResetMapZoom: false });
  const service = TestBed.inject(MapService);
  await eventually(() => expect(service.map).toBeDefined());
  await setInputs(view, { mapPositions: [track(1, 179, -179), track(2, 178)] });
  const selectedAt = (longitude: number) => {
    // Without this, a click that hits nothing could pass with the item selected before.
    service.setSelectedMapItem(undefined);
    service.map
      ?.setView([-17, longitude], 10)
      .fire('click', { latlng: L.latLng(-17, longitude), originalEvent: new MouseEvent('click') });
    return service.selectedMapItemId();
  };
  await eventually(() => expect(selectedAt(179)).toBeDefined());
  // Track 1 is joined as 179 and 181, and its copy one world to the west lies at -181 and -179.
  expect([181, -179, -181, 178, -182, 90].map(selectedAt)).toEqual([1, 1, 1, 2, 2, undefined]);
});

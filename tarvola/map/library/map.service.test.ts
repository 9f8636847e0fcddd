/*
 * Exercises `MapService` on real Leaflet maps: how positions move the view, how clicks select, how
 * layers follow their switches, and which map is current when a second one opens and closes. Each
 * test starts with a fresh service and mostly attaches its own map before handing over positions.
 * Further tests cover the base layers, the retry of failed tiles and the shared position filter.
 */
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { eventually } from '#web/shared/testing/screen';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import { attachMap, positionsList, supportMaps } from '../testing/test-map';
import { BaseLayerSets } from './base-layer-sets';
import { MAP_TILES_URL } from './map-source';
import { MapFilterService } from './map-filter.service';
import { MapService } from './map.service';

let service: MapService;

/**
 * Three positions close together on one latitude, so that the latitude of the map's centre tells
 * which item is in view.
 */
const near = (id: number, latitude: number) =>
  positionsList(
    id,
    [13, 13.001, 13.002].map((longitude) => ({ latitude, longitude })),
  );

const click = (map: L.Map, latlng: L.LatLng) => {
  // Leaflet fires `preclick` ahead of a real click and closes open popups on it; firing `click`
  // alone would skip that step.
  for (const type of ['preclick', 'click']) map.fire(type, { latlng, originalEvent: new MouseEvent('click') });
};

beforeEach(async () => {
  await supportMaps();
  // Must come before the first `inject`, after which the test module can no longer be configured.
  // The map type is the first part of the address, where `tileTypes` reads it.
  TestBed.configureTestingModule({ providers: [{ provide: MAP_TILES_URL, useValue: '/{type}/{z}/{x}/{y}' }] });
  service = TestBed.inject(MapService);
});

test('only the first positions move the view, and a focus request waits for its item', () => {
  const map = attachMap();
  const shownLatitude = () => {
    // Runs pending effects, so that the centre is read after the view has followed the signals.
    TestBed.tick();
    return map.getCenter().lat;
  };
  // A list without positions does not use up the one move of the view; the next list still gets
  // it.
  service.displayPositions([positionsList(9, [])]);
  service.displayPositions([near(1, 50)]);
  expect(shownLatitude()).toBeCloseTo(50);
  service.requestFocusItem(2);
  const both = [near(1, 50), near(2, 40)];
  service.displayPositions(both);
  expect(shownLatitude()).toBeCloseTo(50);
  service.focusRequestedItem(both);
  expect(shownLatitude()).toBeCloseTo(40);

  service.displayPositions([near(3, 30)]);
  expect(shownLatitude()).toBeCloseTo(40);
  // Showing nothing clears the selection and lets the next positions move the view again, here to
  // latitude 20.
  service.displayPositions([]);
  expect(service.selectedMapItemId()).toBeUndefined();
  service.displayPositions([near(3, 20)]);
  expect(shownLatitude()).toBeCloseTo(20);
});

test('a click on a position selects its item and opens a popup with escaped values, unless a tool is drawing', async () => {
  const map = attachMap();
  const position = L.latLng(50, 13.001);
  service.displayPositions([{ ...near(1, 50), name: '<img src=x onerror=alert(1)>' }]);
  // Clicks again on each attempt, as the positions may not be ready to be hit at once.
  await eventually(() => {
    click(map, position);
    expect(service.selectedMapItemId()).toBe(1);
  });
  const popup = map.getContainer().querySelector('.leaflet-popup-content');
  // Line breaks add nothing to `textContent`, so the next label follows the name directly.
  expect(popup?.textContent).toContain('Name: <img src=x onerror=alert(1)>Collar ID: 1');
  expect(popup?.querySelector('img')).toBeNull();

  const drawing = TestBed.inject(DrawingManagerService);
  drawing.setActiveDrawingMode('virtual-fence');
  click(map, L.latLng(51, 13));
  expect(service.selectedMapItemId()).toBe(1);
  drawing.setActiveDrawingMode(undefined);
  click(map, L.latLng(51, 13));
  expect(service.selectedMapItemId()).toBeUndefined();
});

test('clusters count the positions and follow the switches', async () => {
  const map = attachMap();
  const clusters = () => [...map.getContainer().querySelectorAll('.marker-cluster')].map((icon) => icon.textContent);
  service.displayPositions([near(1, 30)], undefined, false);
  await eventually(() => expect(clusters()).toEqual(['3']));
  service.toggleMapLayer('lightCondition', true);
  expect([clusters(), map.hasLayer(service.layers.lightCondition)]).toEqual([[], true]);
  // Switching the layers off and on again does not bring back the light-condition choice: the
  // clusters return instead.
  service.toggleGpsLayers(false);
  service.toggleGpsLayers(true);
  expect([clusters(), map.hasLayer(service.layers.lightCondition)]).toEqual([['3'], false]);
});

test('the map beneath a dialog keeps its base map, and is current again with its own switches afterwards', () => {
  const tileTypes = (map: L.Map) =>
    new Set(
      [...map.getContainer().querySelectorAll('img.leaflet-tile')].map(
        (tile) => tile.getAttribute('src')?.split('/')[1],
      ),
    );
  // Code 9 is beyond the list of map types, so the initial layer falls back to satellite.
  const page = attachMap({ mapProvider: 9 });
  expect(tileTypes(page)).toEqual(new Set(['satellite']));
  service.setMapType('hybrid');
  service.toggleMapLayer('tracks', false);

  const dialog = attachMap({ mapProvider: 1 });
  expect([tileTypes(page), tileTypes(dialog)]).toEqual([new Set(['hybrid']), new Set(['terrain'])]);
  service.reset(dialog);
  expect(service.mapInstance()).toBe(page);
  // Choosing hybrid wrote its index, 3, into the page's preferences, and the dialog's code 1 has
  // not replaced it.
  expect(service.userPreferences).toMatchObject({ showTracks: false, mapProvider: 3 });
  expect(page.hasLayer(service.layers.unifiedCanvas)).toBe(true);
});

test('a closed map leaves its base layers to the next one, but an open map keeps its own', () => {
  const sets = TestBed.inject(BaseLayerSets);
  const open = () => L.map(document.createElement('div'), { center: [0, 0], zoom: 1 });
  const [page, dialog] = [open(), open()];
  const [ofPage, ofDialog] = [sets.of(page), sets.of(dialog)];
  // The dialog has to close before the next map opens, or its set would still be taken. The
  // indexes below show by identity which set each map got: 0 is the page's, 1 the dialog's.
  dialog.remove();
  const next = open();
  expect([sets.of(page), sets.of(next)].map((layers) => [ofPage, ofDialog].indexOf(layers))).toEqual([0, 1]);
});

test('a tile that has failed is asked for again while it is on the map', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const container = attachMap().getContainer();
  // The retry skips a tile that is not connected to the document, so the container has to be in
  // it.
  document.body.append(container);
  const tile = container.querySelector<HTMLImageElement>('img.leaflet-tile')!;
  const address = tile.src;
  const ask = vi.spyOn(tile, 'src', 'set');
  const fail = () => {
    tile.dispatchEvent(new Event('error'));
    // Far longer than the delay of 10 seconds, which shows that one failure leads to one new
    // request and not to a series.
    vi.advanceTimersByTime(60_000);
  };
  fail();
  fail();
  expect(ask.mock.calls).toEqual([[address], [address]]);
  // The error of a detached tile no longer reaches the listener on the tile pane, so the count
  // stays at 2.
  tile.remove();
  fail();
  expect(ask).toHaveBeenCalledTimes(2);
});

test('a single event asks for the newest valid position up to its time, and nothing else of the filter', () => {
  const filter = TestBed.inject(MapFilterService);
  filter.onFilterChanged({ fixTypeMode: 'AT_LEAST_3D' });
  // Leaving out the mode keeps the one set before, hence the two fix types are still asked for.
  filter.onFilterChanged({ lastX: 5 });
  expect(filter.request()).toMatchObject({ lastX: 5, showInvalidPositions: true, fixTypeSearch: { length: 2 } });
  filter.onSingleEvent('2024-05-01T12:00:00Z');
  expect(filter.request()).toMatchObject({ beforeUTC: '2024-05-01T12:00:00Z', count: 1, orderDirection: 'desc' });
  expect([filter.request().lastX, filter.request().fixTypeSearch]).toEqual([undefined, undefined]);
  // The new range replaces the old one entirely, so `count` falls back to the 0 of the basic
  // request.
  filter.onFilterChanged({});
  expect(filter.request()).toMatchObject({ beforeUTC: undefined, count: 0 });
});

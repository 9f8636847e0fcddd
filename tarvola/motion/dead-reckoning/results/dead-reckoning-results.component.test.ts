/*
 * Runs the results view on a Leaflet map with a fake desktop bridge and a stubbed canvas, whose
 * drawn text is recorded. showResults prepares three sessions of five fixes each, loads the fixes
 * of the first, renders the component and waits for the path. The tests then find the drawn lines
 * by their width, fire pointer events on them and check colours, tooltips and calls to the bridge.
 */
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { expect, test, vi } from 'vitest';
import { MapService } from '#web/map/library/map.service';
import { supportMaps } from '#web/map/testing/test-map';
import { click, eventually, find, render, screenProviders, settle, texts } from '#web/shared/testing/screen';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { fakeCharts } from '../../testing/fake-charts';
import { at, calibration, drSession, fixAt, straightPaths } from '../../testing/motion-records';
import { DeadReckoningSessionService } from '../dead-reckoning-session.service';
import { pathPane } from '../map/map-look';
import { DeadReckoningResultsComponent } from './dead-reckoning-results.component';

/** Collar 13 walks beside collar 12, and collar 14 far away. */
const inEurope: Record<number, number> = { 12: 10, 13: 10.001, 14: 20 };

/**
 * Each collar keeps one longitude for its five fixes, so the numbers passed in alone decide how
 * far the collars are apart.
 */
async function showResults(longitudes = inEurope) {
  const fixesOf = (collarId: number) =>
    [0, 10, 20, 30, 40].map((minutes) => ({ ...fixAt(minutes), idDevice: collarId, longitude: longitudes[collarId] }));
  TestBed.configureTestingModule({ providers: [frameProviders(), screenProviders, fakeCharts().provider] });
  await supportMaps();
  // The test's document does not know this property, so a binding to it would be refused.
  Object.assign(HTMLElement.prototype, { inert: false });
  const fillText = vi.fn();
  const answers: Record<PropertyKey, unknown> = { fillText, measureText: () => ({ width: 30 }) };
  // Names without an answer yield a function that does nothing, so the painting code can call
  // other canvas methods freely. measureText needs a real answer, as its width is read.
  const context = new Proxy({}, { get: (_, name) => answers[name] ?? (() => undefined) });
  Object.assign(HTMLCanvasElement.prototype, { getContext: () => context });

  const shell = fakeDesktopBridge({
    deadReckoning: {
      getPositions: ({ collarId }) => fixesOf(collarId),
      getPaths: (_, positions = []) => straightPaths(positions),
    },
  });
  const sessions = [12, 13, 14].map((id) =>
    drSession({ collarId: id, calibrations: [calibration({ id, dataCount: 4 })] }),
  );
  // The component is rendered without its page, which otherwise asks for the fixes of the selected
  // session.
  TestBed.inject(DeadReckoningSessionService).loadPositions(sessions[0]);
  await render(DeadReckoningResultsComponent, { session: sessions[0], sessions });

  const mapService = TestBed.inject(MapService);
  // The width tells the kinds of line apart: 18 for the bands that take the pointer, 6.5 for halos
  // and 3 for drift lines.
  const pathsOfWidth = (width: number) => {
    const paths: L.Path[] = [];
    mapService.map?.eachLayer((layer) => {
      if (layer instanceof L.Path && layer.options.pane === pathPane && layer.options.weight === width)
        paths.push(layer);
    });
    return paths;
  };
  // Five fixes leave four stretches between them, each with its own band.
  await eventually(() => expect(pathsOfWidth(18)).toHaveLength(4));
  return { shell, mapService, pathsOfWidth, fillText };
}

test('a nearby animal gets its own halo, and its distance shows on hovering and during trackplay', async () => {
  const { mapService, pathsOfWidth, fillText } = await showResults();
  await click('Nearby Animals');
  await eventually(() => expect(texts('bm-nearby-animals mat-checkbox')).toEqual(['13']));
  await click(find('bm-nearby-animals input'));
  // Collar 13 is the first candidate, so it gets the first of the comparison colours.
  await eventually(() => expect(pathsOfWidth(6.5).map(({ options }) => options.color)).toEqual(['#8e24aa', '#0a56c8']));

  const latlng = L.latLng(50.035, 10);
  const pointer = { latlng, containerPoint: mapService.map?.latLngToContainerPoint(latlng), originalEvent: {} };
  // There are now eight bands, four for each collar, with those of collar 12 at the end.
  const lastOwnBand = pathsOfWidth(18)[7];
  lastOwnBand.fire('mousemove', pointer);
  // Latitude 50.035 lies midway between the fixes of minutes 30 and 40, hence a time around 00:35.
  // The collars are 0.001° of longitude apart, which at 50° north is about 111.2 km × 0.643 /
  // 1000, or 71 m.
  expect(texts('.leaflet-tooltip')[0]).toMatch(/^Collar 12Time: 2024-05-03 00:3[45]:.*Dist. to Collar 13: 71 m/);
  expect(pathsOfWidth(2.5).map(({ options }) => options.fillColor)).toEqual(['#8e24aa']);

  lastOwnBand.fire('click', pointer);
  // The label is drawn at 0, 0 because the canvas origin has been moved to the middle of the
  // distance line.
  await eventually(() => expect(fillText).toHaveBeenCalledWith('71 m', 0, 0));
  expect(mapService.areGpsLayersShown).toBe(false);
  await click('Exit Trackplay');
  expect(mapService.areGpsLayersShown).toBe(true);
  expect(document.querySelector('.playback-canvas')).toBeNull();
});

test('a fix skipped from its popup is left out of the correction and gets a drift line', async () => {
  const { shell, mapService, pathsOfWidth } = await showResults();
  const latlng = L.latLng(50.02, 10);
  await settle();
  // A pixel position holds just for the view it was computed in. The test therefore waits until
  // the map has zoomed in so far that a point one degree further north is out of sight.
  await eventually(() => expect(mapService.map?.getBounds().contains([51, 10])).toBe(false));
  const containerPoint = mapService.map?.latLngToContainerPoint(latlng);
  // The second band runs from minute 10 to minute 20 and ends at latitude 50.02, so the click hits
  // the fix of minute 20, the one missing from the list below.
  pathsOfWidth(18)[1].fire('click', { latlng, containerPoint, originalEvent: new MouseEvent('click') });
  await click('Skip for Evaluation');

  await eventually(() => expect(pathsOfWidth(3).map(({ options }) => options.color)).toEqual(['#E53935']));
  const kept = [0, 10, 30, 40].map((minutes) => ({ acquisitionTime: fixAt(minutes).acquisitionTime }));
  expect(shell.callsTo('deadReckoning', 'getPaths').at(-1)).toMatchObject([12, kept]);
});

test('an animal on the other side of the date line is nearby', async () => {
  // The numbers differ by 359.999, yet collars 12 and 13 are 0.001° apart across the date line.
  // Collar 14 is about ten degrees away and must not be offered.
  await showResults({ 12: 179.9995, 13: -179.9995, 14: -170 });
  await click('Nearby Animals');
  await eventually(() => expect(texts('bm-nearby-animals mat-checkbox')).toEqual(['13']));
});

test('the chosen window stays when the fixes are loaded again', async () => {
  const { pathsOfWidth } = await showResults();
  const store = TestBed.inject(DeadReckoningSessionService);
  store.activeZoomRange.set({ start: at(10), end: at(30) });
  // The fixes of minutes 10, 20 and 30 remain, which makes two stretches.
  await eventually(() => expect(pathsOfWidth(18)).toHaveLength(2));
  store.activeZoomRange.set(undefined);
  store.loadPositions(drSession());
  // Gives a redraw the time to happen; otherwise the two bands from before could satisfy the last
  // check.
  await settle();
  expect(store.selectedPositions()).toHaveLength(5);
  // Five fixes are loaded again, yet two stretches are drawn: the window outlives the clearing of
  // activeZoomRange.
  expect(pathsOfWidth(18)).toHaveLength(2);
});

/*
 * Runs the layer service against a faked ArcGIS. `serveFeatures` answers the requests for
 * features, and a provided factory stands in for the vector base maps and records the token that
 * each was given. The tests then look from outside at what is on the map, which tokens were sent,
 * what is stored and which notices appeared. Answers come in later turns, so most checks wait with
 * `eventually` or `settle`. Notices are compared as a whole list, so one too many fails a test as
 * well.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { beforeEach, expect, test, vi } from 'vitest';
import { eventually, settle } from '#web/shared/testing/screen';
import { BaseLayerSets } from '../../library/base-layer-sets';
import { MapService } from '../../library/map.service';
import { provideOwnMap } from '../../shared/provide-own-map';
import { attachMap, supportMaps } from '../../testing/test-map';
import { portalUrl, useArcGis } from '../testing/use-arcgis';
import { EsriLayerStorage } from './esri-layer-storage';
import { EsriMapLayerService } from './esri-map-layer.service';
import { VECTOR_BASEMAP_FACTORY, type VectorBasemapFactory } from './vector-basemap';

const { notices, signIn } = useArcGis();
const dens = { serviceUrl: `${portalUrl}/rest/services/Dens/FeatureServer`, layerId: 0, label: 'Dens', public: false };
/**
 * Built as `EsriLayerState.append` builds it, from the address and layer number 0.
 */
const key = `${dens.serviceUrl}_0`;
const basemaps: { layer: L.Layer; token: string; fail(error: unknown): void }[] = [];

beforeEach(async () => {
  await supportMaps();
  // The list is shared by all tests, which count its entries from 0.
  basemaps.length = 0;
  // Keeping `fail` lets a test play a failing renderer, without the WebGL that the real factory
  // demands.
  const useValue: VectorBasemapFactory = async (_key, token, fail) => {
    const layer = L.layerGroup();
    basemaps.push({ layer, token, fail });
    return layer;
  };
  TestBed.configureTestingModule({ providers: [{ provide: VECTOR_BASEMAP_FACTORY, useValue }] });
});

/** A service with a point and a line, which refuses a request when `refusalOf` gives a code. Answers the tokens that it saw. */
function serveFeatures(refusalOf: (token: string | null) => number | undefined) {
  // A set keeps the order of first use and drops repeats, so it tells which tokens were tried, not
  // how many requests were made.
  const tokens = new Set<string | null>();
  const content = {
    copyrightText: '<img src=x>',
    objectIdFieldName: 'OBJECTID',
    features: [
      { attributes: { OBJECTID: 1 }, geometry: { x: 0, y: 30 } },
      {
        attributes: { OBJECTID: 2 },
        geometry: {
          paths: [
            [
              [0, 30],
              [1, 31],
            ],
          ],
        },
      },
    ],
  };
  // Nothing goes out: `send` is silenced, and `open` prepares the answer from the address.
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockReturnValue();
  vi.spyOn(XMLHttpRequest.prototype, 'open').mockImplementation(function (this: XMLHttpRequest, _method, address) {
    const token = new URL(address).searchParams.get('token');
    const code = refusalOf(token);
    tokens.add(token);
    // A refusal comes as an error code inside the body, not as an HTTP status.
    const responseText = { value: JSON.stringify(code ? { error: { code } } : content) };
    // Both properties are read-only on a real request, so they are defined anew on this one.
    Object.defineProperties(this, { readyState: { value: 4 }, responseText });
    // The event waits for a later turn, so that a listener set after `open` still hears it.
    setTimeout(() => this.dispatchEvent(new Event('readystatechange')));
  });
  return tokens;
}

/**
 * Making the service reads local storage, so whatever a test wants restored must be stored before
 * this call.
 */
async function start() {
  const [service, map] = [TestBed.inject(EsriMapLayerService), attachMap()];
  service.setMap(map);
  await settle();
  return { service, map };
}

const markerOn = (map: L.Map) => map.getContainer().querySelector<HTMLElement>('.feature-marker');

test('a layer whose token has run out is drawn with a fresh one, with its credits as text, and follows the live map', async () => {
  await signIn();
  // Each token but the second is refused, so the marker can appear only after a refresh.
  const tokens = serveFeatures((token) => (token === 'token-2' ? undefined : 498));
  const { service, map } = await start();
  service.register([dens]);
  await eventually(() => expect(markerOn(map)).not.toBeNull());
  expect([[...tokens], notices]).toEqual([['token-1', 'token-2'], []]);
  expect(map.attributionControl.getContainer()?.textContent).toContain('<img src=x>');
  expect(map.attributionControl.getContainer()?.querySelector('img')).toBeNull();

  service.setLayerTransparency(key, 25);
  const dialogMap = attachMap();
  service.setMap(dialogMap);
  // No waiting here: `setMap` clears the old map before it returns.
  expect(markerOn(map)).toBeNull();
  service.reset(dialogMap);
  // A transparency of 25 is an opacity of 1 - 0.25 = 0.75. The layer was made anew for this map,
  // so the value must have come from the state.
  await eventually(() => expect(markerOn(map)?.style.opacity).toBe('0.75'));
  expect(EsriLayerStorage.read().featureLayers).toEqual([{ ...dens, checked: true, transparency: 25 }]);
});

// `sent` holds the tokens in order of first use, with null for a request without one. The layer
// marked public starts without a token; its refusal marks it private, and the retry sends token-1,
// as no token had been rejected that would need replacing. A 403 is final at once, and the foreign
// address gets no token even from a signed-in user.
test.each([
  {
    isSignedIn: true,
    code: 498,
    layer: dens,
    sent: ['token-1', 'token-2'],
    notice: 'ArcGIS rejected the refreshed token.',
  },
  { isSignedIn: true, code: 499, layer: { ...dens, public: true }, sent: [null, 'token-1'], notice: 'ArcGIS rejected' },
  {
    isSignedIn: true,
    code: 403,
    layer: dens,
    sent: ['token-1'],
    notice: 'You do not have permission to display "Dens".',
  },
  { isSignedIn: false, code: 499, layer: dens, sent: [null], notice: 'This is a private layer.' },
  {
    isSignedIn: true,
    code: 499,
    layer: { ...dens, serviceUrl: 'https://evil.example/A' },
    sent: [null],
    notice: 'only sent to',
  },
])('a refusal with $code gives the one notice "$notice"', async ({ isSignedIn, code, layer, sent, notice }) => {
  if (isSignedIn) await signIn();
  const tokens = serveFeatures(() => code);
  const { service } = await start();
  service.register([layer]);
  await eventually(() => expect(notices).not.toEqual([]));
  // Leaves time for a second notice, which the exact comparison below would then catch.
  await settle();
  expect([[...tokens], notices]).toEqual([sent, [expect.stringContaining(notice)]]);
  // A refusal takes the layer off the map but does not untick it.
  expect(service.layers()).toMatchObject([{ checked: true }]);
});

test('stored layers come back but for the broken ones; a private one waits quietly for the sign-in', async () => {
  // The second record has text for its layer number and the third is no object, so only the first
  // is listed.
  const featureLayers = [{ ...dens, checked: true }, { ...dens, checked: true, layerId: '1' }, null];
  localStorage.setItem('esri-map-layers', JSON.stringify({ provider: 'other', featureLayers }));
  const tokens = serveFeatures((token) => (token ? undefined : 499));
  const { service, map } = await start();
  await eventually(() => expect(tokens.size).toBe(1));
  await settle();
  // The layer was tried once without a token and refused. It came from storage and not from a
  // click, so no notice is due.
  expect([service.layers().length, notices]).toEqual([1, []]);

  await signIn();
  await eventually(() => expect(markerOn(map)).not.toBeNull());
  // Signing out draws the layer again without a token, which this service refuses, so the marker
  // stays away.
  service.logout();
  await eventually(() => expect(markerOn(map)).toBeNull());
});

test('the stored base map comes back, gets one fresh token, and then gives way to our own', async () => {
  EsriLayerStorage.write({ provider: 'esri', baseTileKey: 'arcgis/terrain', featureLayers: [] });
  await signIn();
  const { service, map } = await start();
  // The message quotes an address with a token, to show that the notice leaves the query out.
  const refusal = Object.assign(new Error('Unauthorized (401): https://a.example/style?token=secret'), { status: 401 });
  await eventually(() => expect(map.hasLayer(basemaps[0].layer)).toBe(true));
  basemaps[0].fail(refusal);
  // A second failure of the same base map must cost neither another token nor a notice.
  basemaps[0].fail(refusal);
  await eventually(() => expect(map.hasLayer(basemaps[1].layer)).toBe(true));
  expect([basemaps.map(({ token }) => token), notices]).toEqual([['token-1', 'token-2'], []]);

  basemaps[1].fail(refusal);
  await settle();
  expect(notices).toEqual([
    'ArcGIS basemap error: Unauthorized (401): https://a.example/style. Switched back to the Tarvola basemap.',
  ]);
  expect([map.hasLayer(basemaps[1].layer), service.provider()]).toEqual([false, 'tarvola']);
  // The base map's key has gone from storage too, so the next sign-in does not bring it back.
  expect(EsriLayerStorage.read()).toEqual({ provider: 'tarvola', featureLayers: [] });
});

test('the base map takes the place of our own also on a map with services of its own, and gives it back', async () => {
  EsriLayerStorage.write({ provider: 'esri', baseTileKey: 'arcgis/terrain', featureLayers: [] });
  await signIn();
  const { service, map: page } = await start();
  const ownServices = Injector.create({ providers: provideOwnMap(), parent: TestBed.inject(Injector) });
  const dialog = attachMap({ mapProvider: 1 }, ownServices.get(MapService));
  // Names our own base layers that are on the map; an empty list means that the ArcGIS one has
  // taken their place.
  const shownOn = (map: L.Map) =>
    [...TestBed.inject(BaseLayerSets).of(map)].flatMap(([type, layer]) => (map.hasLayer(layer) ? type : []));
  // The dialog's map is not attached to the service yet, so it still shows its own.
  expect([shownOn(page), shownOn(dialog)]).toEqual([[], ['terrain']]);

  service.setMap(dialog);
  await eventually(() => expect(dialog.hasLayer(basemaps[1].layer)).toBe(true));
  expect([shownOn(page), shownOn(dialog)]).toEqual([['satellite'], []]);

  // The page gives up its own base layer again within this call.
  service.reset(dialog);
  expect(shownOn(page)).toEqual([]);
  service.setMap(dialog);
  service.logout();
  // After signing out, both maps are back to their own, not just the one that was current.
  await eventually(() => expect([shownOn(page), shownOn(dialog)]).toEqual([['satellite'], ['terrain']]));
});

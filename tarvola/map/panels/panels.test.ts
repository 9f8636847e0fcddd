/*
 * Renders the toolbar and the collar list in the test's document and checks what the page shows
 * and what the outputs emit. Inputs stay as a test sets them, so the test also plays the host and
 * passes changed values back in. Injected services let it act on the map from outside the toolbar.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { beforeEach, expect, test, vi } from 'vitest';
import {
  click,
  emitted,
  eventually,
  find,
  render,
  screenProviders,
  setInputs,
  settle,
  texts,
} from '#web/shared/testing/screen';
import { MapService } from '../library/map.service';
import { DrawingManagerService } from '../shared/drawing-manager.service';
import {
  EXTERNAL_MAP_LAYERS_SERVICE,
  type ExternalMapLayersService,
  type LayerLegend,
} from '../shared/external-map-layers';
import { FeatureLayerDetailsService } from '../shared/feature-layer-details.service';
import { attachMap, supportMaps } from '../testing/test-map';
import { CollarSelectionComponent } from './collar-selection/collar-selection.component';
import { MapToolbarComponent } from './map-toolbar/map-toolbar.component';

/**
 * Pairs the nth label with the nth input, so each checkbox must hold exactly one. A label that is
 * not listed gives the index -1, and so undefined in spite of the type.
 */
const checkbox = (label: string) =>
  document.querySelectorAll<HTMLInputElement>('mat-checkbox input')[texts('mat-checkbox').indexOf(label)];

beforeEach(async () => {
  await supportMaps();
  // Whether the information has already opened is remembered for the session, and must not carry
  // over from one test to the next.
  sessionStorage.clear();
  TestBed.configureTestingModule({ providers: screenProviders });
});

test('layer switches disable those that depend on them, and the evaluation needs the GPS positions', async () => {
  attachMap();
  const toolbar = await render(MapToolbarComponent, { showEval: true, showGpsPositions: true, evalActive: true });
  const evaluation = emitted(toolbar.componentInstance.evalToggled);
  const gps = emitted(toolbar.componentInstance.gpsPositionsToggled);
  const disabled = () => texts('mat-checkbox').filter((label) => checkbox(label).disabled);
  await click('Manage Layers');
  await click(checkbox('Light Condition'));
  expect(disabled()).toEqual(['Markers']);

  await click('Toggle GPS Positions');
  await click('Manage Layers');
  expect(disabled()).toEqual(['Track Arrows', 'Clustering']);
  // The toolbar has only asked for the evaluation to end; the host answers here. Switching it on
  // again then brings the GPS positions back too, so both outputs emit false and then true.
  await setInputs(toolbar, { evalActive: false });
  await click('Skip every other position');
  expect({ evaluation, gps }).toEqual({ evaluation: [false, true], gps: [false, true] });
});

test('a measurement lasts until its popup is closed, and cannot start while a fence is drawn', async () => {
  const map = attachMap();
  await render(MapToolbarComponent);
  const button = find<HTMLButtonElement>('#map-toolbar-measure-distance-btn');
  await click(button);
  // Stands in for the user's clicks. Both legs span 0.01 degrees at the equator, about 1.11 km
  // each, which makes 2.22 km.
  map.fire('pm:create', { layer: L.polyline([L.latLng(0, 0), L.latLng(0, 0.01), L.latLng(0.01, 0.01)]) });
  // Selecting an item meanwhile must neither close the popup nor end the measurement.
  TestBed.inject(MapService).selectItem(1);
  await settle();
  expect(map.getContainer().querySelector('.leaflet-popup-content')?.textContent).toBe('Distance: 2.22 km');
  expect(button.classList).toContain('active');
  map.closePopup();
  await settle();
  expect(button.classList).not.toContain('active');

  TestBed.inject(DrawingManagerService).setActiveDrawingMode('virtual-fence');
  await settle();
  expect(button.disabled).toBe(true);
});

test('the information opens by itself once in a session', async () => {
  const inputs = { infoText: 'Read <b>this</b>', pageName: 'paths' };
  const first = await render(MapToolbarComponent, inputs);
  expect(texts('bm-info-panel b')).toEqual(['this']);
  first.destroy();
  await render(MapToolbarComponent, inputs);
  expect(texts('bm-info-panel')).toEqual([]);
});

test('a panel that is closed hands the focus back to its button', async () => {
  await render(MapToolbarComponent);
  await click('Manage Layers');
  // Closing removes the element that has the focus, which would otherwise fall back to the body.
  find('[aria-label="Close"]').focus();
  await click('Close');
  expect(document.activeElement?.getAttribute('aria-label')).toBe('Manage Layers');
});

test('a collar that is no longer selected stays in the list', async () => {
  const selection = await render(CollarSelectionComponent, { selectedCollarIds: [1, 2] });
  await setInputs(selection, { selectedCollarIds: [2, 3] });
  expect(texts('mat-checkbox').map((id) => [id, checkbox(id).checked])).toEqual([
    ['1', false],
    ['2', true],
    ['3', true],
  ]);
});

test("a provider's layers are listed, switched on by their names, and shown with their own legend", async () => {
  // Holds each legend's answer back until the test gives it, so that the order of arrival can be
  // chosen.
  const legends = new Map<string, (legend: LayerLegend) => void>();
  const authenticated = signal(true);
  // One more than the list shows at first, hence the 1 in "Show more" and the hidden Layer 10.
  const layers = Array.from({ length: 11 }, (_, index) => ({
    key: `k${index}`,
    label: `Layer ${index}`,
    checked: false,
  }));
  const provider = {
    setMap: vi.fn(),
    reset: vi.fn(),
    setBasemap: vi.fn(),
    toggle: vi.fn(),
    logout: vi.fn(),
    authenticated,
    layers: () => layers,
    baseTileOptions: () => [],
    canAddLayers: () => true,
    provider: () => 'esri',
    legend: (key) => new Promise((resolve) => legends.set(key, resolve)),
  } satisfies ExternalMapLayersService;
  TestBed.configureTestingModule({ providers: [{ provide: EXTERNAL_MAP_LAYERS_SERVICE, useValue: provider }] });
  await render(MapToolbarComponent);
  await click('Manage Layers');
  await click('Show more (1)');
  await click('Layer 10');
  expect(provider.toggle).toHaveBeenCalledWith('k10', true);

  TestBed.inject(FeatureLayerDetailsService).open('k1');
  await settle();
  legends.get('k1')?.({ entries: [{ label: 'Rivers' }], transparency: 30 });
  // The legend of a layer that is not open arrives last, if it was asked for at all, and must not
  // replace the Rivers.
  legends.get('k10')?.({ entries: [{ label: 'Roads' }] });
  await eventually(() => expect(texts('.legend-entry')).toEqual(['Rivers']));
  // The layers carry no transparency of their own, so the slider takes the 30 from the legend.
  expect(find<HTMLInputElement>('[matSliderThumb]').value).toBe('30');

  await click('Close');
  authenticated.set(false);
  await settle();
  await click(find('mat-radio-button:last-child input'));
  expect(provider.setBasemap).toHaveBeenCalledWith({ provider: 'tarvola', mapType: 'terrain' });
});

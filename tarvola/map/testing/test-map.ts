/*
 * Lets tests run real Leaflet maps in a document without layout or drawing. `supportMaps` has to
 * be awaited before `attachMap`, since it patches what the map reads and loads the drawing
 * plug-in; each attached map is removed when its test ends.
 */
import { TestBed } from '@angular/core/testing';
import * as L from 'leaflet';
import { onTestFinished, vi } from 'vitest';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { PositionDto } from '#common/records/events/position';
import type { MapPositionsList } from '../library/items/map-positions-list';
import { MapService } from '../library/map.service';
import { loadMapPlugins } from '../shared/load-map-plugins';

/** Gives the test's document what maps need and it lacks: sizes, canvases that draw nothing, and images that load. */
export async function supportMaps(): Promise<void> {
  // Any property reads as a function that returns nothing, so drawing calls are accepted without a
  // list of them.
  const context = new Proxy({}, { get: () => () => undefined });
  Object.assign(L.Browser, { canvas: true });
  Object.assign(HTMLCanvasElement.prototype, { getContext: () => context });
  Object.assign(HTMLImageElement.prototype, { decode: () => Promise.resolve() });
  Object.assign(Element.prototype, { getAnimations: () => [] });
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * Never reports, so code that waits for a size must find the one below at once.
       */
      observe = () => {};
      unobserve = () => {};
      disconnect = () => {};
    },
  );
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(800);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600);
  await loadMapPlugins();
}

/** Makes a new map the current one of a map service. */
export function attachMap(preferences: UserPreferencesDto = {}, service = TestBed.inject(MapService)): L.Map {
  const map = L.map(document.createElement('div'), service.options);
  service.set(map, preferences);
  // The service is reset first, while the map still exists.
  onTestFinished(() => {
    service.reset(map);
    map.remove();
  });
  return map;
}

/**
 * The given fields are spread last, so a position can override `idDevice`.
 */
export function positionsList(id: number, positions: Partial<PositionDto>[]): MapPositionsList {
  return {
    id,
    name: `Item ${id}`,
    color: '#ff0000',
    positions: positions.map((fields) => ({ idDevice: id, ...fields })),
  };
}

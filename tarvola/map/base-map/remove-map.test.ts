import * as L from 'leaflet';
import { expect, onTestFinished, test, vi } from 'vitest';
import { supportMaps } from '../testing/test-map';
import { removeMap } from './remove-map';

test('a map that goes during a zoom animation leaves nothing behind that fails', async () => {
  await supportMaps();
  Object.assign(L.Browser, { any3d: true });
  const map = L.map(document.createElement('div')).setView([60, 25], 8);
  L.marker([60, 25]).addTo(map);
  const animating = new Promise((resolve) => map.once('zoomanim', resolve));
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  map.setZoom(9, { animate: true });
  await animating;

  removeMap(map);

  expect(vi.getTimerCount()).toBeGreaterThan(0);
  expect(() => vi.runAllTimers()).not.toThrow();
});

/*
 * Checks on real Leaflet maps that work still queued at the moment of removal does no harm
 * afterwards, once for a timer and once for an animation frame.
 */
import * as L from 'leaflet';
import { expect, onTestFinished, test, vi } from 'vitest';
import { supportMaps } from '../testing/test-map';
import { removeMap } from './remove-map';

test('a map that goes during a zoom animation leaves nothing behind that fails', async () => {
  await supportMaps();
  const map = L.map(document.createElement('div')).setView([60, 25], 8);
  onTestFinished(() => void vi.useRealTimers());
  // The timer that ends the animation is set right after this event.
  map.once('zoomanim', () => vi.useFakeTimers());
  // Registered after the listener that installs the fake timers, so those are in place first. The
  // test goes on only when the code after the event has run, and by then the timer is set.
  const animating = new Promise((resolve) => map.once('zoomanim', resolve));
  map.setZoom(9, { animate: true });
  await animating;

  removeMap(map);

  // Proves that a timer was really waiting. Without one, the next check would pass without testing
  // anything.
  expect(vi.getTimerCount()).toBeGreaterThan(0);
  expect(() => vi.runAllTimers()).not.toThrow();
});

test('a map that goes while its shapes wait to be drawn leaves nothing behind that fails', async () => {
  await supportMaps();
  const failures: ErrorEvent[] = [];
  // An error in an animation frame does not reach the test as an exception, but as an event on the
  // window.
  const onError = (event: ErrorEvent) => failures.push(event);
  window.addEventListener('error', onError);
  onTestFinished(() => window.removeEventListener('error', onError));
  const map = L.map(document.createElement('div'), { preferCanvas: true }).setView([60, 25], 8);
  L.circleMarker([60, 25]).addTo(map);
  map.fire('moveend');

  removeMap(map);

  // Waits two frames, so that a redraw queued before the removal has had its turn.
  for (const _ of [1, 2]) await new Promise(requestAnimationFrame);
  expect(failures).toEqual([]);
});

/*
 * Times the position layers on a real map with made-up tracks, through a function on the global
 * object. `measureMap` takes the time from display to first paint, waits for the clusters, and
 * then on request times small pans. After each pan `bareLoop` draws the same points straight onto
 * a canvas, as a floor for the repaint. Results are in milliseconds.
 */
import * as L from 'leaflet';
import { fitToPositions } from '../library/fit-to-positions';
import { lightConditionIconPaths } from '../library/icons/icon-images';
import { iconSizesAt } from '../library/icons/icon-sizes';
import type { MapPositionsList } from '../library/items/map-positions-list';
import { createPanes, mapOptions } from '../library/map-options';
import { defaultMapPreferences } from '../library/map-preferences';
import { PositionLayers } from '../library/position-layers';

/**
 * The position count should be a multiple of this: a fraction is cut off for each track, while the
 * wait for the clusters counts against the full number.
 */
const trackCount = 20;
const pans = 6;

/** Animals that wander about home ranges side by side. */
function tracks(positionCount: number): MapPositionsList[] {
  // A fixed seed gives the same tracks in every run. Each call returns a number between -0.5 and
  // 0.5.
  let seed = 1;
  const random = () => (seed = (seed * 16_807) % 2_147_483_647) / 2_147_483_647 - 0.5;
  // The remainders by 4 and by 5 together differ for each of the 20 ids, so no two animals share a
  // home.
  return Array.from({ length: trackCount }, (_, id) => {
    let [north, east] = [0, 0];
    const positions = Array.from({ length: positionCount / trackCount }, (_, index) => {
      // The factor draws the animal back home: steps of at most 0.005 degrees can never add up to
      // more than 1.
      north = north * 0.995 + random() * 0.01;
      east = east * 0.995 + random() * 0.016;
      const acquisitionTime = new Date(1.7e12 - index * 3.6e6).toISOString();
      return {
        idDevice: id,
        acquisitionTime,
        latitude: 50 + (id % 4) * 0.15 + north,
        longitude: 13 + (id % 5) * 0.3 + east,
      };
    });
    return { id: id + 1, color: `#${(0x203040 + id * 0x0a0705).toString(16)}`, positions };
  });
}

/** Reading a pixel makes the canvas do the work that it has put off. */
function finish(canvas: HTMLCanvasElement | null): void {
  canvas!.getContext('2d')!.getImageData(0, 0, 1, 1);
}

function bareLoop(map: L.Map, lists: MapPositionsList[]): number {
  const canvas = Object.assign(document.createElement('canvas'), { width: map.getSize().x, height: map.getSize().y });
  const context = canvas.getContext('2d')!;
  // Projected before the clock starts, so that only the drawing is timed.
  const lines = lists.map(({ positions }) =>
    positions.map((at) => map.latLngToContainerPoint([at.latitude!, at.longitude!])),
  );
  const start = performance.now();
  for (const points of lines) {
    context.beginPath();
    for (const { x, y } of points) context.lineTo(x, y);
    context.stroke();
    for (const { x, y } of points) {
      context.beginPath();
      context.arc(x, y, 4, 0, 2 * Math.PI);
      context.fill();
    }
  }
  finish(canvas);
  return performance.now() - start;
}

async function measureMap(positionCount: number, withRepaint: boolean) {
  const container = document.body.appendChild(document.createElement('div'));
  container.style.height = '100vh';
  const map = L.map(container, mapOptions);
  createPanes(map);
  const ignore = () => {};
  const layers = new PositionLayers(
    {
      getAllIconSizes: () => iconSizesAt(map.getZoom()),
      lightConditionIcon: () => L.icon({ iconUrl: lightConditionIconPaths.BRIGHT }),
    },
    { interceptsClicks: () => true, onPointClick: ignore, onTrackClick: ignore, onClusterClick: ignore },
  );
  layers.show(map, defaultMapPreferences);
  // Waits for the next paint, so it has to be called right after the change that causes it.
  const painted = () =>
    new Promise<number>((resolve) =>
      layers.canvas?.once('paint', () => {
        finish(container.querySelector('.leaflet-unifiedCanvas-pane canvas'));
        resolve(performance.now());
      }),
    );

  const lists = tracks(positionCount);
  const start = performance.now();
  layers.display(lists, undefined, defaultMapPreferences);
  fitToPositions(map, { fit: (_map, bounds, padding) => map.fitBounds(bounds, { padding, animate: false }) }, lists);
  const firstDrawing = (await painted()) - start;

  // The clusters are made in the background, and count towards the memory.
  const clustered = () =>
    [...container.querySelectorAll('.marker-cluster')].reduce((sum, icon) => sum + Number(icon.textContent), 0);
  // Positions outside any cluster have no icon that counts them, hence the 1 percent.
  while (clustered() < positionCount * 0.99) await new Promise((resolve) => setTimeout(resolve, 200));

  // Both stay Infinity without repaints. The smallest of the six times is the one least disturbed
  // by other work.
  let [repaint, floor] = [Infinity, Infinity];
  for (let pan = 0; withRepaint && pan < pans; pan++) {
    const panStart = performance.now();
    map.panBy([pan % 2 ? 40 : -40, 0], { animate: false });
    repaint = Math.min(repaint, (await painted()) - panStart);
    floor = Math.min(floor, bareLoop(map, lists));
  }
  return { firstDrawing, repaint, floor };
}

Object.assign(globalThis, { measureMap });

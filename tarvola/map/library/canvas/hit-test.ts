/*
 * Finds what lies under a pointer, from the same scene that is painted. `findPoint` looks at the
 * marks of single positions and `findTrack` at the lines between them; both go through all points
 * and keep the best so far. Both respect the toggles, so hidden marks and tracks are not hit.
 */
import { clamp } from '#common/clamp';
import { shownLightCondition } from '../icons/icon-images';
import type { IconSize } from '../icons/icon-sizes';
import { isEndpoint, type RenderedMapItem } from '../items/rendered-map-item';
import type { Scene, ScreenPoint } from './scene';

/** Of marks on one spot, the first of these types is hit. */
const priority = ['mortality', 'speciesIcon', 'lightCondition', 'endpoint', 'standard'] as const;

/**
 * `index` counts in the item's `x`, `y` and `positions` alike.
 */
export interface PointHit {
  type: (typeof priority)[number];
  item: RenderedMapItem;
  index: number;
}

/** Pixels to each side; even a larger icon is hit only this far from its centre. */
const searchReach = 20;
/**
 * A dot is hit below this distance, a track up to and including the next one.
 */
const dotReach = 10;
const trackReach = 8;

/** Among marks of one type the nearest wins. */
export function findPoint(scene: Scene, point: ScreenPoint): PointHit | undefined {
  const { scale, left, top } = scene.view;
  let best: PointHit | undefined;
  let bestRank = Infinity;
  for (const item of scene.items) {
    const { x, y } = item;
    for (let index = 0; index < x.length; index++) {
      // Comparing one axis first passes over most far points before any costlier test.
      const deltaX = Math.abs(x[index] * scale - left - point.x);
      if (deltaX > searchReach) continue;
      const deltaY = Math.abs(y[index] * scale - top - point.y);
      const type = deltaY <= searchReach && typeHit(scene, item, index, deltaX, deltaY);
      if (!type) continue;
      // Each type takes up 40 ranks, more than the greatest distance of about 28, so the type
      // always decides before the distance. A mortality icon 19 pixels away ranks 19, an endpoint
      // right under the pointer 3 × 40 = 120.
      const rank = priority.indexOf(type) * 2 * searchReach + Math.hypot(deltaX, deltaY);
      if (rank < bestRank) {
        best = { type, item, index };
        bestRank = rank;
      }
    }
  }
  return best;
}

/**
 * The order of the tests has to follow `priority`, since a position with several marks reports
 * just the first that fits. Icons are hit within their box, dots and rings within a circle.
 */
function typeHit(
  { toggles, sizes }: Scene,
  item: RenderedMapItem,
  index: number,
  deltaX: number,
  deltaY: number,
): PointHit['type'] | undefined {
  const isWithin = ([width, height]: IconSize) => deltaX <= width / 2 && deltaY <= height / 2;
  if (toggles.showMortality && item.mortality.indexes.includes(index) && isWithin(sizes.mortality)) return 'mortality';
  if (toggles.mapSpeciesIconToggle && item.species?.index === index && isWithin(sizes.speciesIcon))
    return 'speciesIcon';
  const condition = toggles.mapLightConditionToggle && shownLightCondition(item.positions[index]);
  if (condition && isWithin(sizes[`lightCondition_${condition}`])) return 'lightCondition';
  if (!toggles.showMarkers || Math.hypot(deltaX, deltaY) >= dotReach) return undefined;
  return isEndpoint(item, index) ? 'endpoint' : 'standard';
}

/** The item whose track passes nearest, if that is near enough. */
export function findTrack({ items, toggles, view }: Scene, point: ScreenPoint): RenderedMapItem | undefined {
  if (!toggles.showTracks) return undefined;
  const { scale } = view;
  // Moving the pointer into the track's pixels once saves moving every point.
  const originX = view.left + point.x;
  const originY = view.top + point.y;
  let best: RenderedMapItem | undefined;
  let bestSquare = Infinity;
  for (const item of items.filter(({ hasTrack }) => hasTrack)) {
    const { x, y } = item;
    for (let index = 1; index < x.length; index++) {
      const fromX = x[index - 1] * scale - originX;
      const fromY = y[index - 1] * scale - originY;
      const deltaX = (x[index] - x[index - 1]) * scale;
      const deltaY = (y[index] - y[index - 1]) * scale;
      // The share of the segment at which the pointer's foot lies. From 100 to 200 with the
      // pointer at 150, 8 it is 0.5, and the square is 64, just a hit. Two points on one spot give
      // 0 / 0, which `|| 0` turns into the start.
      const along = -(fromX * deltaX + fromY * deltaY) / (deltaX * deltaX + deltaY * deltaY) || 0;
      // Beyond either end, the end itself is the nearest place.
      const share = clamp(along, 0, 1);
      const square = (fromX + share * deltaX) ** 2 + (fromY + share * deltaY) ** 2;
      if (square < bestSquare) {
        best = item;
        bestSquare = square;
      }
    }
  }
  // With no segment at all the square is still infinite, so nothing is returned.
  return bestSquare <= trackReach ** 2 ? best : undefined;
}

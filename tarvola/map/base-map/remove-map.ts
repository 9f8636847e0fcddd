import type * as L from 'leaflet';

/**
 * Takes a map down, also in the middle of a zoom animation. The map library ends such an animation from a timer that
 * it never cancels, and that would work on the panes of the removed map.
 */
export function removeMap(map: L.Map): void {
  map.remove();
  Object.assign(map, { _animatingZoom: false });
}

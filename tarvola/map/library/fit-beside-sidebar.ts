import type * as L from 'leaflet';

/** Pixels that the bounds get at least, whatever an open sidebar covers. */
const leastWidth = 100;

/** Fits the bounds into that part of the map which an open sidebar leaves free. The scale's corner begins there, too. */
export function fitBesideSidebar(
  map: L.Map,
  bounds: L.LatLngBounds,
  margin: L.Point,
  options?: L.FitBoundsOptions,
): void {
  const corner = map.getContainer().querySelector<HTMLElement>('.leaflet-bottom.leaflet-left');
  const room = map.getSize().x - 2 * margin.x - leastWidth;
  const covered = Math.max(0, Math.min(corner?.offsetLeft ?? 0, room));
  map.fitBounds(bounds, { ...options, paddingTopLeft: margin.add([covered, 0]), paddingBottomRight: margin });
}

import type * as L from 'leaflet';

const sidebarWidth = 262;
/** Pixels; a narrower map keeps its whole width. */
const leastRoom = 100;

/** Fits the bounds into that part of the map which the open list of fences leaves free. */
export function fitBesideSidebar(map: L.Map, bounds: L.LatLngBounds, padding: L.Point, maxZoom?: number): void {
  const isSidebarShown = map.getContainer().querySelector('.sidebar-shown') !== null;
  const hasRoom = map.getSize().x - sidebarWidth - 2 * padding.x >= leastRoom;
  const covered = isSidebarShown && hasRoom ? sidebarWidth : 0;
  map.fitBounds(bounds, { maxZoom, paddingTopLeft: padding.add([covered, 0]), paddingBottomRight: padding });
}

import * as L from 'leaflet';
import { afterDelay, whenSized } from '../shared/when-sized';
import { fitBesideSidebar } from './fit-beside-sidebar';
import { isLocated, type MapPositionsList } from './items/map-positions-list';
import { worldView } from './map-options';

function boundsOf(lists: readonly MapPositionsList[]): L.LatLngBounds | undefined {
  let [south, west, north, east] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { positions } of lists) {
    for (const position of positions) {
      if (!isLocated(position)) continue;
      south = Math.min(south, position.latitude);
      north = Math.max(north, position.latitude);
      west = Math.min(west, position.longitude);
      east = Math.max(east, position.longitude);
    }
  }
  return south <= north ? L.latLngBounds([south, west], [north, east]) : undefined;
}

/** Shows the world when no position is located. */
export function fitToPositions(map: L.Map, lists: readonly MapPositionsList[]): void {
  const bounds = boundsOf(lists);
  if (!bounds) {
    map.setView(worldView.center, worldView.zoom);
    return;
  }
  whenSized(map, () => {
    map.invalidateSize({ pan: false, animate: false });
    fitBesideSidebar(map, bounds, L.point(50, 50), { maxZoom: 18, animate: false });
    afterDelay(map, 100, () => map.invalidateSize({ animate: false }));
  });
}

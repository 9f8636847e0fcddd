/*
 * Moves a map to show all located positions of several lists. Each list is reduced to its own
 * bounds, and these are joined and fitted beside the covers once the map has a size.
 */
import * as L from 'leaflet';
import { afterDelay, whenSized } from '../shared/when-sized';
import type { MapCoversService } from './covers/map-covers.service';
import { boundsAround } from './items/date-line';
import { isLocated, type MapPositionsList } from './items/map-positions-list';
import { worldView } from './map-options';

function boundsOf({ positions }: MapPositionsList): L.LatLngBounds[] {
  // Inverted on purpose: without a located position, south stays above north and the list yields
  // no bounds, while a single position gives south equal to north and counts.
  let [south, west, north, east] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const position of positions) {
    if (!isLocated(position)) continue;
    south = Math.min(south, position.latitude);
    north = Math.max(north, position.latitude);
    west = Math.min(west, position.longitude);
    east = Math.max(east, position.longitude);
  }
  return south <= north ? [L.latLngBounds([south, west], [north, east])] : [];
}

/** Shows the world when no position is located. */
export function fitToPositions(
  map: L.Map,
  covers: Pick<MapCoversService, 'fit'>,
  lists: readonly MapPositionsList[],
): void {
  const parts = lists.flatMap(boundsOf);
  if (parts.length === 0) {
    map.setView(worldView.center, worldView.zoom);
    return;
  }
  whenSized(map, () => {
    // The fit reads the map's size, so Leaflet must measure the container again first.
    map.invalidateSize({ pan: false, animate: false });
    covers.fit(map, boundsAround(parts), L.point(50, 50), { maxZoom: 18, animate: false });
    afterDelay(map, 100, () => map.invalidateSize({ animate: false }));
  });
}

import * as L from 'leaflet';
import { afterDelay, whenSized } from '../shared/when-sized';
import { isLocated, type MapPositionsList } from './items/map-positions-list';
import { worldView } from './map-options';

/** The wide left margin is for a sidebar. */
const fitOptions: L.FitBoundsOptions = {
  paddingTopLeft: [180, 50],
  paddingBottomRight: [50, 50],
  maxZoom: 18,
  animate: false,
};

/** A map as narrow as the dashboard's has no sidebar, and no room to spare for one. */
const narrowMapPx = 600;
const narrowFitOptions: L.FitBoundsOptions = { ...fitOptions, paddingTopLeft: [30, 50], paddingBottomRight: [30, 50] };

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
    map.fitBounds(bounds, map.getSize().x < narrowMapPx ? narrowFitOptions : fitOptions);
    afterDelay(map, 100, () => map.invalidateSize({ animate: false }));
  });
}

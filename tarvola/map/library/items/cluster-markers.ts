import * as L from 'leaflet';
import { shownLightCondition } from '../icons/icon-images';
import { iconSizesAt } from '../icons/icon-sizes';
import type { MapMarkerService } from '../map-marker.service';
import { lastClusteredZoom } from './cluster-layer';
import { isEndpoint, longitudeAt, type RenderedMapItem } from './rendered-map-item';

/** Gives a cluster its count and extent. The dot that the user sees and clicks is the canvas's. */
class CountedPosition extends L.Layer {
  constructor(private readonly latLng: L.LatLng) {
    super();
  }

  getLatLng(): L.LatLng {
    return this.latLng;
  }

  override onAdd(): this {
    return this;
  }

  override onRemove(): this {
    return this;
  }
}

function latLngAt({ positions, x }: RenderedMapItem, index: number): L.LatLng {
  return L.latLng(positions[index].latitude, longitudeAt(x[index]));
}

export function standardMarker(item: RenderedMapItem, index: number): L.Layer {
  return new CountedPosition(latLngAt(item, index));
}

/** These show singly mostly where clustering ends, so they have the size of that zoom. */
const unclusteredSizes = iconSizesAt(lastClusteredZoom + 1);

export function lightConditionMarker(
  icons: Pick<MapMarkerService, 'lightConditionIcon'>,
  item: RenderedMapItem,
  index: number,
) {
  const condition = shownLightCondition(item.positions[index]);
  if (!condition) return undefined;
  if (isEndpoint(item, index)) return standardMarker(item, index);
  const icon = icons.lightConditionIcon(condition, unclusteredSizes);
  return L.marker(latLngAt(item, index), { icon, interactive: false, keyboard: false });
}

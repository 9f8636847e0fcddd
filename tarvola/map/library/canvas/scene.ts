import type * as L from 'leaflet';
import type { MarkerIconSizes } from '../icons/icon-sizes';
import { mercatorX, mercatorY, type UnifiedCanvasData } from '../items/rendered-map-item';
import type { EndpointColors, UnifiedCanvasToggles } from '../map-preferences';

export interface CanvasLook {
  toggles: UnifiedCanvasToggles;
  sizes: MarkerIconSizes;
  endpointColors: EndpointColors;
}

/** A projected point lies at `x * scale - left`, `y * scale - top` on the screen. */
export interface View {
  zoom: number;
  scale: number;
  left: number;
  top: number;
  width: number;
  height: number;
}

/** All that painting and hit testing need to know. */
export interface Scene extends CanvasLook {
  items: UnifiedCanvasData;
  view: View;
  selectedTrackId?: number;
}

export interface ScreenPoint {
  x: number;
  y: number;
}

export function viewOf(map: L.Map): View {
  const zoom = map.getZoom();
  const origin = map.containerPointToLayerPoint([0, 0]).add(map.getPixelOrigin());
  const size = map.getSize();
  return { zoom, scale: 256 * 2 ** zoom, left: origin.x, top: origin.y, width: size.x, height: size.y };
}

export function screenPointOf({ lat, lng }: L.LatLngLiteral, { scale, left, top }: View): ScreenPoint {
  return { x: mercatorX(lng) * scale - left, y: mercatorY(lat) * scale - top };
}

/** True when a segment lies wholly beyond one edge of the view; the margin is for the width of what is drawn. */
export function isBesideView(view: View, fromX: number, fromY: number, toX: number, toY: number): boolean {
  const margin = 8;
  return (
    (fromX < -margin && toX < -margin) ||
    (fromY < -margin && toY < -margin) ||
    (fromX > view.width + margin && toX > view.width + margin) ||
    (fromY > view.height + margin && toY > view.height + margin)
  );
}

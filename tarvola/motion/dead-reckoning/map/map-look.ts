/*
 * Keeps the colours, widths and conversions that the layers and texts of the map share.
 */
import * as L from 'leaflet';
import type { CoordinateDto } from '#common/records/geometry';
import type { CollarTrack } from '../geometry/collar-track';

/**
 * The map component creates the pane under this name before any layer that refers to it is added.
 */
export const pathPane = 'drPathPane';
export const driftColor = '#E53935';
export const haloWidth = 6.5;

/** Of a path without speed colours. */
export function plainPathColor({ isCompare }: CollarTrack): string {
  return isCompare ? '#f3e5f5' : '#FFD54F';
}

export function toLatLng({ latitude, longitude }: CoordinateDto): L.LatLng {
  return L.latLng(latitude, longitude);
}

export function metresBetween(first: CoordinateDto, second: CoordinateDto): number {
  // Leaflet measures this over a sphere.
  return toLatLng(first).distanceTo(toLatLng(second));
}

export function distanceText(metres: number): string {
  // For example, 850.4 gives "850 m" and 1234 gives "1.23 km".
  return metres < 1000 ? `${Math.round(metres)} m` : `${(metres / 1000).toFixed(2)} km`;
}

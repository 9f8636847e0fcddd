import { kml } from '@tmcw/togeojson';
import type { Feature, Geometry, Position } from 'geojson';
import * as L from 'leaflet';
import { distinctPoints, isOnGlobe } from './fence-polygon';

export interface KmlContent {
  /** The outer rings of the document's polygons. */
  candidates: { name?: string; ring: L.LatLngLiteral[] }[];
  /** Points, lines and multi-geometries, which are shown but make no fence. */
  scenery: L.Layer;
  bounds: L.LatLngBounds;
}

function toLayer(features: Feature[]): L.GeoJSON {
  return L.geoJSON(features, {
    interactive: false,
    pointToLayer: (_, latlng) => L.circleMarker(latlng, { radius: 5, interactive: false }),
  });
}

function positionsOf(geometry: Geometry): Position[] {
  if (geometry.type === 'GeometryCollection') return geometry.geometries.flatMap(positionsOf);
  if (geometry.type === 'Point') return [geometry.coordinates];
  if (geometry.type === 'MultiPolygon') return geometry.coordinates.flat(2);
  if (geometry.type === 'Polygon' || geometry.type === 'MultiLineString') return geometry.coordinates.flat();
  return geometry.coordinates;
}

/** The reader marks the boxes of ground overlays and network links; only Placemarks give their names. */
function placemarkName({ properties }: Feature): string | undefined {
  return (!properties?.['@geometry-type'] && String(properties?.['name'] ?? '').trim()) || undefined;
}

/** A text that is not well-formed has no content. */
export function readKml(text: string): KmlContent {
  const document = new DOMParser().parseFromString(text, 'text/xml');
  const converted = document.querySelector('parsererror') ? [] : kml(document).features;
  const features = converted.filter((feature): feature is Feature => feature.geometry !== null);
  const candidates = features.flatMap((feature) => {
    if (feature.geometry.type !== 'Polygon') return [];
    const ring = distinctPoints(feature.geometry.coordinates[0].map(([lng, lat]) => ({ lat, lng })));
    return { name: placemarkName(feature), ring };
  });
  const placed = features.filter(({ geometry }) =>
    positionsOf(geometry).every(([lng, lat]) => isOnGlobe({ lat, lng })),
  );
  const scenery = toLayer(placed.filter(({ geometry }) => geometry.type !== 'Polygon'));
  return { candidates, scenery, bounds: toLayer(placed).getBounds() };
}

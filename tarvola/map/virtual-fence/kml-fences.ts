import { kml } from '@tmcw/togeojson';
import type { Feature, Geometry } from 'geojson';
import * as L from 'leaflet';
import { isCorner } from '#common/fence-fault';
import type { CoordinateDto } from '#common/records/geometry';

export interface KmlContent {
  /** The outer rings of the document's polygons, as written. */
  candidates: { name?: string; ring: CoordinateDto[] }[];
  /** The names of the Placemarks whose polygons are parts of a larger shape, which makes no fence. */
  refused: string[];
  /** Points and lines, which make no fence and do not look like one. */
  scenery: L.GeoJSON;
}

const sceneryStyle: L.PathOptions = { color: '#ff9100', weight: 2, dashArray: '2 6' };

function partsOf(geometry: Geometry): Exclude<Geometry, { type: 'GeometryCollection' }>[] {
  return geometry.type === 'GeometryCollection' ? geometry.geometries.flatMap(partsOf) : [geometry];
}

function isScenery(geometry: Geometry): boolean {
  if (geometry.type !== 'Point' && geometry.type !== 'LineString') return false;
  const places = geometry.type === 'Point' ? [geometry.coordinates] : geometry.coordinates;
  return places.every(([longitude, latitude]) => isCorner({ latitude, longitude }));
}

/** The reader marks the boxes of ground overlays and network links; only Placemarks give their names. */
function placemarkName({ properties }: Feature<Geometry | null>): string | undefined {
  return (!properties?.['@geometry-type'] && String(properties?.['name'] ?? '').trim()) || undefined;
}

/** A text that is not well-formed has no content. */
export function readKml(text: string): KmlContent {
  const document = new DOMParser().parseFromString(text, 'text/xml');
  const parts = [...document.querySelectorAll('MultiGeometry Polygon')];
  const placemarks = new Set(parts.map((part) => part.closest('Placemark')));
  parts.forEach((part) => part.remove());
  const features = document.querySelector('parsererror') ? [] : kml(document).features;
  const shapes = features.flatMap((feature) =>
    (feature.geometry ? partsOf(feature.geometry) : []).map((geometry) => ({ name: placemarkName(feature), geometry })),
  );
  const candidates = shapes.flatMap(({ name, geometry }) => {
    if (geometry.type !== 'Polygon') return [];
    return { name, ring: geometry.coordinates[0].map(([longitude, latitude]) => ({ latitude, longitude })) };
  });
  const scenery = L.geoJSON(shapes.map(({ geometry }) => geometry).filter(isScenery), {
    interactive: false,
    style: sceneryStyle,
    pointToLayer: (_, place) => L.circleMarker(place, { radius: 5, interactive: false }),
  });
  const refused = Array.from(placemarks, (placemark) => placemark?.querySelector('name')?.textContent.trim() ?? '');
  return { candidates, refused, scenery };
}

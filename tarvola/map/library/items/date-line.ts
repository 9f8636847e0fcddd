import * as L from 'leaflet';
import type { CoordinateDto } from '#common/records/geometry';
import { isLocated, type MapPositionsList } from './map-positions-list';
import { longitudeAt, type RenderedMapItem } from './rendered-map-item';

/** The map can be moved this far beyond the date line, on both sides. */
const mapEnd = 220;

const isOnMap = (longitude: number) => Math.abs(longitude) <= mapEnd;

/** How often a longitude has to go round the world to come nearest to another one. */
export function turnsTowards(longitude: number, other = 0): number {
  return Math.round((other - longitude) / 360);
}

/** That copy of a longitude which lies nearest to another one; for 0, the one that people read. */
export function nearestLongitude(longitude: number, other = 0): number {
  return longitude + 360 * turnsTowards(longitude, other);
}

/**
 * Longitudes jump where a track crosses the date line. Such a track goes on beyond 180 degrees here; any other is
 * answered as it is.
 */
export function continuousPositions<Position extends Partial<CoordinateDto>>(
  positions: readonly Position[],
): readonly Position[] {
  let last: number | undefined;
  let west = Infinity;
  let doesCross = false;
  const follow = (longitude: number) => {
    const next = last === undefined ? longitude : nearestLongitude(longitude, last);
    doesCross ||= next !== longitude;
    west = Math.min(west, next);
    last = next;
    return next;
  };
  for (const position of positions) if (isLocated(position)) follow(position.longitude);
  if (!doesCross) return positions;

  // All tracks that cross the line begin on its western side, so that they meet.
  const turned = 360 * Math.ceil((-180 - west) / 360);
  last = undefined;
  return positions.map((position) =>
    isLocated(position) ? { ...position, longitude: follow(position.longitude) + turned } : position,
  );
}

/** A map draws anew what comes as another object, so each list keeps its changed form. */
const joined = new WeakMap<MapPositionsList, MapPositionsList>();

/** The tracks without jumps. Each has its own place, whatever else is shown. */
export function acrossDateLine(lists: readonly MapPositionsList[]): readonly MapPositionsList[] {
  return lists.map((list) => {
    const known = joined.get(list);
    if (known) return known;
    const positions = continuousPositions(list.positions);
    const track = positions === list.positions ? list : { ...list, positions: [...positions] };
    joined.set(list, track);
    return track;
  });
}

/** The map repeats the world a little way beyond the date line: the copies, beside the world itself, that show a place. */
export function copiesWith<Place>(
  places: { some(test: (place: Place) => boolean): boolean },
  longitudeOf: (place: Place) => number,
): number[] {
  return [-1, 1].filter((copy) => places.some((place) => isOnMap(longitudeOf(place) + 360 * copy)));
}

export function copiesOnMap(item: RenderedMapItem): RenderedMapItem[] {
  return [item, ...copiesWith(item.x, longitudeAt).map((copy) => ({ ...item, x: item.x.map((x) => x + copy) }))];
}

const moved = (bounds: L.LatLngBounds, distance: number) =>
  L.latLngBounds([bounds.getSouth(), bounds.getWest() + distance], [bounds.getNorth(), bounds.getEast() + distance]);

/** What goes on beyond the map's end shows whole on its other side. */
function wholeOnMap(bounds: L.LatLngBounds): L.LatLngBounds {
  const { lng } = bounds.getCenter();
  return isOnMap(bounds.getEast()) ? bounds : moved(bounds, nearestLongitude(lng) - lng);
}

/** What to show so that all parts are in view: across the date line where they lie closer together so. */
export function boundsAround(parts: readonly L.LatLngBounds[]): L.LatLngBounds {
  const union = (places: readonly L.LatLngBounds[]) =>
    places.reduce((bounds, place) => bounds.extend(place), L.latLngBounds([]));
  const width = (bounds: L.LatLngBounds) => bounds.getEast() - bounds.getWest();
  const places = parts.map(wholeOnMap);
  const direct = union(places);
  const across = union(places.map((place) => (isOnMap(place.getCenter().lng + 360) ? moved(place, 360) : place)));
  return width(across) < width(direct) ? across : direct;
}

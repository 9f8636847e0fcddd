import * as L from 'leaflet';
import type { PositionDto } from '#common/records/events/position';
import { isLocated, type MapPositionsList } from './map-positions-list';
import { longitudeAt, type RenderedMapItem } from './rendered-map-item';

/** The map can be moved this far beyond the date line, on both sides. */
const mapEnd = 220;

const isOnMap = (longitude: number) => Math.abs(longitude) <= mapEnd;

/** That copy of a longitude which lies nearest to another one; for 0, the one that people read. */
export function nearestLongitude(longitude: number, other = 0): number {
  return longitude + 360 * Math.round((other - longitude) / 360);
}

/**
 * Longitudes jump where a track crosses the date line. Such a track goes on beyond 180 degrees here; any other is
 * answered as it is.
 */
export function continuousPositions<Position extends PositionDto>(positions: readonly Position[]): readonly Position[] {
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

type Change = (list: MapPositionsList) => readonly PositionDto[];

/** A map draws anew what comes as another object, so each list keeps its changed form. */
function remembered(change: Change): (list: MapPositionsList) => MapPositionsList {
  const changed = new WeakMap<MapPositionsList, MapPositionsList>();
  return (list) => {
    const known = changed.get(list);
    if (known) return known;
    const positions = change(list);
    const result = positions === list.positions ? list : { ...list, positions: [...positions] };
    changed.set(list, result);
    return result;
  };
}

const joined = remembered(({ positions }) => continuousPositions(positions));

const movedEast = remembered(({ positions }) =>
  positions.map((position) => (isLocated(position) ? { ...position, longitude: position.longitude + 360 } : position)),
);

/** Longitudes as they lie closest together: those just east of the date line can go on beyond it. */
function together(longitudes: readonly number[]): readonly number[] {
  const width = (places: readonly number[]) => Math.max(...places) - Math.min(...places);
  const moved = longitudes.map((longitude) => (isOnMap(longitude + 360) ? longitude + 360 : longitude));
  return width(moved) < width(longitudes) ? moved : longitudes;
}

/** The tracks without jumps, and beside each other. */
export function acrossDateLine(lists: readonly MapPositionsList[]): readonly MapPositionsList[] {
  const tracks = lists.map(joined);
  const starts = tracks.map(({ positions }) => positions.find(isLocated)?.longitude ?? 0);
  const places = together(starts);
  return tracks.map((track, index) => (places[index] === starts[index] ? track : movedEast(track)));
}

export function boundsAround(parts: readonly L.LatLngBounds[]): L.LatLngBounds {
  const middles = parts.map((part) => part.getCenter().lng);
  const places = together(middles);
  const corners = parts.flatMap((part, index) =>
    [part.getSouthWest(), part.getNorthEast()].map(({ lat, lng }) =>
      L.latLng(lat, lng + places[index] - middles[index]),
    ),
  );
  return L.latLngBounds(corners);
}

/** The map repeats the world a little way beyond the date line, and so what lies there. */
export function copiesOnMap(item: RenderedMapItem): RenderedMapItem[] {
  const worlds = [-1, 1].filter((world) => item.x.some((x) => isOnMap(longitudeAt(x + world))));
  return [item, ...worlds.map((world) => ({ ...item, x: item.x.map((x) => x + world) }))];
}

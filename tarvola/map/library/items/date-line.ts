import type * as L from 'leaflet';
import type { PositionDto } from '#common/records/events/position';
import { isLocated, type MapPositionsList } from './map-positions-list';

/** The map can be moved this far beyond the date line. */
const easternEnd = 220;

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

const isBeyond = (longitude: number) => longitude + 360 <= easternEnd;

/** Where a track crosses the date line, those that keep to its eastern side are drawn beside it. */
export function acrossDateLine(lists: readonly MapPositionsList[]): readonly MapPositionsList[] {
  const tracks = lists.map(joined);
  if (tracks.every((track, index) => track === lists[index])) return lists;
  return tracks.map((track) => (isBeyond(track.positions.find(isLocated)?.longitude ?? 0) ? movedEast(track) : track));
}

/** The same view, on that copy of the world where the tracks beside the date line are drawn. */
export function lookAcrossDateLine(map: L.Map): void {
  const { lat, lng } = map.getCenter();
  if (isBeyond(lng)) map.setView([lat, lng + 360], map.getZoom(), { animate: false });
}

import * as L from 'leaflet';
import type { MapPositionsList } from '../library/items/map-positions-list';

export interface PlaybackPosition {
  latlng: L.LatLng;
  timestamp: number;
}

export interface PlaybackTrack {
  id: number;
  color?: string;
  /** At least two, oldest first. */
  positions: PlaybackPosition[];
  startTime: number;
  endTime: number;
}

/** Degrees by which a track of more than so many positions may be thinned. */
const tolerances = [
  { above: 15_000, tolerance: 0.006 },
  { above: 10_000, tolerance: 0.004 },
  { above: 5000, tolerance: 0.003 },
  { above: 1000, tolerance: 0.002 },
  { above: 50, tolerance: 0.0001 },
];

/** Oldest first. A coordinate of exactly 0 counts as missing. */
export function formattedPositions({ positions }: MapPositionsList): PlaybackPosition[] {
  return positions
    .flatMap(({ latitude, longitude, acquisitionTime }) => {
      const timestamp = Date.parse(acquisitionTime ?? '');
      return latitude && longitude && !Number.isNaN(timestamp)
        ? { latlng: L.latLng(latitude, longitude), timestamp }
        : [];
    })
    .sort((first, second) => first.timestamp - second.timestamp);
}

/** A radial-distance pass, then Ramer–Douglas–Peucker, in plain degrees. */
export function simplifyPositions(positions: PlaybackPosition[], tolerance: number): PlaybackPosition[] {
  const points = positions.map(({ latlng }) => L.point(latlng.lng, latlng.lat));
  const kept = new Set(L.LineUtil.simplify(points, tolerance));
  return positions.filter((_, index) => kept.has(points[index]));
}

/** The records that can be played, by their first time. One that ends in the future is left out whole. */
export function prepareTracks(lists: readonly MapPositionsList[]): PlaybackTrack[] {
  const now = Date.now();
  return lists
    .flatMap((list) => {
      const all = formattedPositions(list);
      const thinning = tolerances.find(({ above }) => all.length > above);
      const positions = thinning ? simplifyPositions(all, thinning.tolerance) : all;
      const endTime = positions.at(-1)?.timestamp ?? Infinity;
      if (positions.length < 2 || endTime > now) return [];
      return { id: list.id, color: list.color, positions, startTime: positions[0].timestamp, endTime };
    })
    .sort((first, second) => first.startTime - second.startTime);
}

/** The index of the last position at or before the time; -1 when the track starts later. */
export function indexAt({ positions }: PlaybackTrack, time: number): number {
  let low = 0;
  let high = positions.length;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (positions[middle].timestamp <= time) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}

/** Where the animal is at a time within its track, going straight and evenly from one position to the next. */
export function pointAt(track: PlaybackTrack, time: number): L.LatLng {
  const index = indexAt(track, time);
  const from = track.positions[index];
  const to = track.positions.at(index + 1);
  if (!to) return from.latlng;
  const share = (time - from.timestamp) / (to.timestamp - from.timestamp);
  const between = (axis: 'lat' | 'lng') => from.latlng[axis] + share * (to.latlng[axis] - from.latlng[axis]);
  return L.latLng(between('lat'), between('lng'));
}

import { area } from '@turf/area';
import { booleanIntersects } from '@turf/boolean-intersects';
import { booleanPointInPolygon } from '@turf/boolean-point-in-polygon';
import { centroid } from '@turf/centroid';
import { difference } from '@turf/difference';
import { featureCollection, polygon } from '@turf/helpers';
import { intersect } from '@turf/intersect';
import { kinks } from '@turf/kinks';
import type { LatLngLiteral } from 'leaflet';
import { turnsTowards } from '../library/items/date-line';
import { fenceKey, type FenceArea, outsidePoint } from './fence-polygon';

/** An outline whose first point is not repeated at its end. */
export type Ring = readonly LatLngLiteral[];

/** Fewer than three corners enclose nothing; the other functions here need more. */
export function hasArea(ring: Ring): boolean {
  return ring.length >= 3;
}

function toPolygon(ring: Ring) {
  return polygon([[...ring, ring[0]].map(({ lat, lng }) => [lng, lat])]);
}

const pairOf = (first: Ring, second: Ring) => featureCollection([toPolygon(first), toPolygon(second)]);

export const areaOf = (ring: Ring) => area(toPolygon(ring));
export const crossesItself = (ring: Ring) => kinks(toPolygon(ring)).features.length > 0;
export const contains = (outer: Ring, inner: Ring) => difference(pairOf(inner, outer)) === null;
export const overlaps = (first: Ring, second: Ring) => intersect(pairOf(first, second)) !== null;

/** The outlines meet, but the two share no area. */
export function touches(first: Ring, second: Ring): boolean {
  return booleanIntersects(toPolygon(first), toPolygon(second)) && !overlaps(first, second);
}

export function isWithin({ lat, lng }: LatLngLiteral, ring: Ring, ignoreBoundary = false): boolean {
  return booleanPointInPolygon([lng, lat], toPolygon(ring), { ignoreBoundary });
}

const turned = (ring: Ring, turns: number) => ring.map(({ lat, lng }) => ({ lat, lng: lng + 360 * turns }));

/** Takes a fence off the copies of the world that the map repeats to both sides, where no collar ever is. */
export function toWorld<Fence extends FenceArea>(fence: Fence): Fence {
  const { isPointInside, insidePoint, fencePoints } = fence;
  const middle = isPointInside || !hasArea(fencePoints) ? insidePoint : interiorPoint(fencePoints);
  const turns = turnsTowards(middle.lng);
  return {
    ...fence,
    insidePoint: isPointInside ? turned([insidePoint], turns)[0] : insidePoint,
    fencePoints: turned(fencePoints, turns),
  };
}

/** That copy of a ring which lies nearest to another one: neighbours may be held on both sides of the date line. */
export function nearestCopy(ring: Ring, other: Ring): LatLngLiteral[] {
  return turned(ring, turnsTowards(interiorPoint(ring).lng, interiorPoint(other).lng));
}

/** Whether the fence's point lies on the side that the fence claims. */
export function isPointValid({ insidePoint, fencePoints, isPointInside }: FenceArea): boolean {
  return hasArea(fencePoints) && isWithin(insidePoint, fencePoints) === isPointInside;
}

/** The inside or the outside of a ring, with the point that stands for it. */
export function getInsideOutsidePoint(
  isPointInside: boolean,
  ring: Ring,
  others: readonly FenceArea[] = [],
): FenceArea {
  const insidePoint = isPointInside ? unusedInteriorPoint(ring, others) : { ...outsidePoint };
  return toWorld({ isPointInside, insidePoint, fencePoints: [...ring] });
}

/** Fences are told apart by their points, and two that cross can have the same middle. */
function unusedInteriorPoint(ring: Ring, others: readonly FenceArea[]): LatLngLiteral {
  const taken = new Set(others.map(({ insidePoint }) => fenceKey(insidePoint)));
  const middle = interiorPoint(ring);
  if (!taken.has(fenceKey(middle))) return middle;
  const towardsCorners = [0.5, 0.1, 0.01].flatMap((share) =>
    ring.map(({ lat, lng }) => ({
      lat: middle.lat + share * (lat - middle.lat),
      lng: middle.lng + share * (lng - middle.lng),
    })),
  );
  return towardsCorners.find((point) => !taken.has(fenceKey(point)) && isWithin(point, ring, true)) ?? middle;
}

/** A collar cannot tell the sides apart by a point on the outline, so a hollow shape does not fall back on a corner. */
function interiorPoint(ring: Ring): LatLngLiteral {
  if (!hasArea(ring)) return ring[0];
  const [lng, lat] = centroid(toPolygon(ring)).geometry.coordinates;
  return isWithin({ lat, lng }, ring, true) ? { lat, lng } : middleOfWidestStretch(ring);
}

/** Cuts the ring along a parallel that meets no corner. */
function middleOfWidestStretch(ring: Ring): LatLngLiteral {
  const latitudes = [...new Set(ring.map((point) => point.lat))].sort((first, second) => first - second);
  const gaps = latitudes.slice(1).map((north, index) => [latitudes[index], north]);
  const lat = middleOfWidest(gaps);
  const crossings = ring
    .flatMap((from, index) => {
      const to = ring[(index + 1) % ring.length];
      if (from.lat < lat === to.lat < lat) return [];
      return from.lng + ((lat - from.lat) / (to.lat - from.lat)) * (to.lng - from.lng);
    })
    .sort((first, second) => first - second);
  const stretches = crossings.flatMap((west, index) => (index % 2 === 0 ? [[west, crossings[index + 1]]] : []));
  return stretches.length > 0 ? { lat, lng: middleOfWidest(stretches) } : ring[0];
}

function middleOfWidest(intervals: number[][]): number {
  const [low, high] = intervals.reduce(
    (widest, next) => (next[1] - next[0] > widest[1] - widest[0] ? next : widest),
    [0, 0],
  );
  return (low + high) / 2;
}

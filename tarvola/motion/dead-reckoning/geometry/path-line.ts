import { clamp } from '#common/clamp';
import type { CoordinateDto } from '#common/records/geometry';
import type { DrPathDto, DrPositionDto } from '#common/records/motion/dead-reckoning';
import { nearestLongitude } from '#web/map/library/items/date-line';
import { firstIndex } from '../../time/first-index';
import { timeOf } from '../fixes';
import { readPoints } from './read-points';

const metresPerDegree = 111_195;

export interface PathPoint extends CoordinateDto {
  /** Milliseconds since 1970. */
  time: number;
}

/** The points of one corrected path, from its start fix on, in time order. */
export type PathLine = readonly PathPoint[];

export interface DrPathSegment {
  from: PathPoint;
  to: PathPoint;
  /** Metres per second. */
  speed: number;
}

/** From a fix that the correction left out to where the path is at that fix's time. */
export interface DriftLine {
  skipped: DrPositionDto;
  onPath: PathPoint;
}

export function pathLineOf({ startPosition, coordinates }: Pick<DrPathDto, 'startPosition' | 'coordinates'>): PathLine {
  const points = readPoints(coordinates, ['latitude', 'longitude', 'time']);
  const { latitude, longitude } = startPosition;
  const line = [{ latitude, longitude, time: timeOf(startPosition) }];
  // The shell gives longitudes up to 180 degrees, the fixes go on beyond the date line.
  for (const point of points) line.push({ ...point, longitude: nearestLongitude(point.longitude, longitude) });
  return points.length > 0 ? line : [];
}

export function extractPathSegments(line: PathLine): DrPathSegment[] {
  return line.slice(1).map((to, index) => ({ from: line[index], to, speed: speedBetween(line[index], to) }));
}

/** On a flat earth, which is exact enough over the few metres between two points. */
function speedBetween(from: PathPoint, to: PathPoint): number {
  const seconds = (to.time - from.time) / 1000;
  if (seconds <= 0) return 0;
  const north = to.latitude - from.latitude;
  const east = (to.longitude - from.longitude) * Math.cos(((from.latitude + to.latitude) * Math.PI) / 360);
  return (Math.hypot(north, east) * metresPerDegree) / seconds;
}

function pointBetween(from: PathPoint, to: PathPoint, fraction: number): PathPoint {
  const value = (field: keyof PathPoint) => from[field] + fraction * (to[field] - from[field]);
  return { latitude: value('latitude'), longitude: value('longitude'), time: value('time') };
}

/** Stays at the segment's ends for times outside it. */
export function pointOnSegment({ from, to }: Pick<DrPathSegment, 'from' | 'to'>, time: number): PathPoint {
  return pointBetween(from, to, to.time > from.time ? clamp((time - from.time) / (to.time - from.time), 0, 1) : 0);
}

/** On the first of the lines that covers the time. */
export function pointAtTime(lines: readonly PathLine[], time: number): PathPoint | undefined {
  const line = lines.find(
    (points) => points.length > 1 && points[0].time <= time && time <= points[points.length - 1].time,
  );
  if (!line) return undefined;
  const end = Math.max(
    1,
    firstIndex(line, (point) => point.time >= time),
  );
  return pointOnSegment({ from: line[end - 1], to: line[end] }, time);
}

/** The point of the line that is nearest to a place, measured in degrees, and the segment it lies on. */
export function nearestOnLine(line: PathLine, place: CoordinateDto) {
  let nearest: { point: PathPoint; segment: DrPathSegment; miss: number } | undefined;
  for (const segment of extractPathSegments(line)) {
    const { from, to } = segment;
    const north = to.latitude - from.latitude;
    const east = to.longitude - from.longitude;
    const along = (place.latitude - from.latitude) * north + (place.longitude - from.longitude) * east;
    const point = pointBetween(from, to, along === 0 ? 0 : clamp(along / (north ** 2 + east ** 2), 0, 1));
    const miss = Math.hypot(point.latitude - place.latitude, point.longitude - place.longitude);
    if (!nearest || miss < nearest.miss) nearest = { point, segment, miss };
  }
  return nearest;
}

/** A fix that no line covers gets none. */
export function calculateEvalLines(skippedFixes: readonly DrPositionDto[], lines: readonly PathLine[]): DriftLine[] {
  return skippedFixes.flatMap((skipped) => {
    const onPath = pointAtTime(lines, timeOf(skipped));
    return onPath ? [{ skipped, onPath }] : [];
  });
}

import { clamp } from '#common/clamp';
import { firstIndex } from '../../../time/first-index';
import { minute } from '../../../time/time-span';
import { type DrPathSegment, type PathPoint, pointOnSegment } from '../../geometry/path-line';
import { minimumMovingSpeed } from '../../geometry/speed-classes';

export const TRAIL_DURATION_MS = 15 * minute;
const opacitySteps = 12;
const directionLookBack = 25;

export interface TrailPiece extends DrPathSegment {
  opacity: number;
}

export interface Head {
  point: PathPoint;
  isMoving: boolean;
  /** The latest segment that has a length, which gives the head its direction. */
  course?: DrPathSegment;
}

/** The segments of the last minutes before the playhead, cut to that time. Opacity goes in steps, so strokes can be batched. */
export function trailAt(segments: readonly DrPathSegment[], playhead: number): TrailPiece[] {
  const start = playhead - TRAIL_DURATION_MS;
  const first = firstIndex(segments, ({ to }) => to.time >= start);
  const last = firstIndex(segments, ({ from }) => from.time > playhead);
  return segments.slice(first, last).map((segment) => {
    const freshness = clamp((Math.min(playhead, segment.to.time) - start) / TRAIL_DURATION_MS, 0, 1) ** 1.35;
    const step = clamp(Math.ceil(freshness * opacitySteps), 1, opacitySteps);
    return {
      from: segment.from.time < start ? pointOnSegment(segment, start) : segment.from,
      to: segment.to.time > playhead ? pointOnSegment(segment, playhead) : segment.to,
      speed: segment.speed,
      opacity: 0.25 + (step / opacitySteps) * 0.73,
    };
  });
}

/** None where the track has no data. */
export function headAt(segments: readonly DrPathSegment[], playhead: number): Head | undefined {
  const index = firstIndex(segments, ({ to }) => to.time >= playhead);
  const segment = segments.at(index);
  if (!segment || segment.from.time > playhead) return undefined;
  return {
    point: pointOnSegment(segment, playhead),
    isMoving: segment.speed >= minimumMovingSpeed,
    course: segments
      .slice(Math.max(0, index - directionLookBack), index + 1)
      .findLast(({ from, to }) => Math.hypot(to.latitude - from.latitude, to.longitude - from.longitude) > 1e-7),
  };
}

/*
 * Brings GPS fixes into the library's timed form and derives spans, end points and displacements
 * from lists of them. `to_` puts the fixes in order, which the methods that read the first and
 * last element rely on. `vectors` takes its fixes from `CalibrationState`, so these must be set
 * before it is called, whereas the others work on what they are given.
 */
import type { CoordinateDto } from '#common/records/geometry';
import type { DrPositionDto } from '#common/records/motion/dead-reckoning';
import { CoordinateCalc } from '../calc/coordinate.calc';
import { CalibrationState } from '../calibration/calibration-state';
import { ArrayUtil } from '../foundation/array.util';
import { TimeUtil } from '../foundation/time.util';
import type { BigXY, Vector2 } from '../foundation/types';

/** A GPS fix inside the library. Lists of them ascend by `time`. */
export interface TimedPosition extends DrPositionDto {
  /** Motion time. */
  time: number;
  /**
   * The same text as `acquisitionTime`, under the name that path coordinates use, so that fixes
   * and coordinates can share a list.
   */
  date: string;
}

export class PositionHelpService {
  static to_(fixes: DrPositionDto[]): TimedPosition[] {
    // Mapping first makes a new list, so sorting leaves the caller's order alone. Fixes with equal
    // times are all kept, in the order given.
    return fixes
      .map(({ latitude, longitude, acquisitionTime }) => {
        const time = TimeUtil.fromString(acquisitionTime);
        return { latitude, longitude, acquisitionTime, time, date: acquisitionTime };
      })
      .sort((a, b) => a.time - b.time);
  }

  /** Windows of nearly equal numbers of fixes, as many as `timeWindow` fits into the span. */
  static split(positions: TimedPosition[], timeWindow: number): TimedPosition[][] {
    // Fewer than two fixes enclose no segment. Otherwise the window is passed on as a share of the
    // span: 6 hours out of 24 give 0.25.
    if (positions.length < 2) return [];
    return ArrayUtil.splitFraction(positions, timeWindow / PositionHelpService.duration(positions));
  }

  static dates(positions: TimedPosition[]): { startDate: string; endDate: string } {
    const { startPosition, endPosition } = PositionHelpService.startEnd(positions);
    return { startDate: startPosition.date, endDate: endPosition.date };
  }

  static times(positions: TimedPosition[]): { startTime: number; endTime: number } {
    return TimeUtil.startEnd(positions);
  }

  static duration(positions: TimedPosition[]): number {
    return TimeUtil.duration(positions);
  }

  /**
   * A single fix is both start and end; for an empty list both are undefined, although the type
   * doesn't say so.
   */
  static startEnd<Fix>(positions: Fix[]): { startPosition: Fix; endPosition: Fix } {
    return { startPosition: positions[0], endPosition: positions[positions.length - 1] };
  }

  /** Metres east and north from one fix to another. */
  static vector(from: CoordinateDto, to: CoordinateDto): Vector2 {
    // Two fixes have one displacement between them, so only the first value of each list is read.
    const [east, north] = CoordinateCalc.toVector(CoordinateCalc.fromPositions([from, to]));
    return [east[0], north[0]];
  }

  /** The displacements between the fixes of the run in progress. */
  static vectors(): BigXY {
    return CoordinateCalc.toVector(CoordinateCalc.fromPositions(CalibrationState.positions));
  }

  /**
   * A segment ends at the fix where the next one starts, so 3 segments give 4 fixes. An empty list
   * throws here and in `coordinatesFromResult`.
   */
  static fromResult<Fix>(segments: { startPosition: Fix; endPosition: Fix }[]): Fix[] {
    return [segments[0].startPosition, ...segments.map((segment) => segment.endPosition)];
  }

  /**
   * End fixes aren't added, because the last coordinate of a segment already lies at the time of
   * its end fix.
   */
  static coordinatesFromResult<Fix, Point>(segments: { startPosition: Fix; coordinates: Point[] }[]): (Fix | Point)[] {
    return [segments[0].startPosition, ...segments.flatMap((segment) => segment.coordinates)];
  }

  /**
   * Longitude comes first, as in GeoJSON positions.
   */
  static toLonLat(points: CoordinateDto[]): Vector2[] {
    return points.map(({ longitude, latitude }) => [longitude, latitude]);
  }
}

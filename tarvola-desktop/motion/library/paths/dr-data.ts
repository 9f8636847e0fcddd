import type { CoordinateDto } from '#common/records/geometry';
import type { DrSegmentDto, SegmentStatistic } from '#common/records/motion/segment';
import type { BigXY } from '../foundation/types';
import type { TimedPosition } from '../positions/position-help.service';

/** For each entry, the sums over its samples of a value and of its changes. Empty while statistics are off. */
export type StatArrays = DrSegmentDto['stats'];
export type StatKey = SegmentStatistic;

/**
 * A path as lists of entries. An entry is the movement from the entry before up to its own time, in metres and before
 * the calibration's angle.
 */
export type PathEntries = Pick<DrSegmentDto, 'pathVector' | 'time' | 'distance' | 'dataCount' | 'stats'>;

/** The uncorrected path of one segment. Its last entry carries the time of the end fix. */
export interface RawDrData extends PathEntries {
  startPosition: TimedPosition;
  endPosition: TimedPosition;
  calibrationId: number;
  /** Metres by which the path misses the end fix. */
  cost: number;
}

/** What the correction needs of a raw record; a stored one will do. */
export type StoredDrData = PathEntries & Partial<Pick<DrSegmentDto, 'endPosition'>>;

/** A path that has been closed onto consecutive fixes. */
export interface CorrectedDrData extends Pick<PathEntries, 'time' | 'dataCount' | 'stats'> {
  /** Latitudes and longitudes in degrees. */
  coordinate: BigXY;
  /** For each segment, its path before its own corrections. */
  uncorrectedCoordinate?: BigXY[];
  /** Metres sample by sample, and in a straight line. */
  distance: { full: Float32Array; direct: Float32Array };
  /** For each segment, the metres by which it missed its end fix. */
  cost: Float32Array;
}

/** A mean and the change in a second. Angles are in degrees, VeDBA is in g. */
export type SensorStats = Partial<Record<'roll' | 'pitch' | 'vedba' | 'heading', { average: number; delta: number }>>;

/** Seconds, metres and metres per second. */
export interface CoordinateStats extends SensorStats {
  duration: number;
  dataFrequency: number;
  distance: number;
  speed: number;
  fullResolution: { distance: number; speed: number };
}

export interface SegmentStats extends SensorStats {
  distance: number;
  dataFrequency: number;
  maxSpeed: number;
  /** Over the entries that are fast enough to count as moving; without any, the speeds are not a number. */
  movement: { duration: number; distance: number; speed: number };
  fullResolution: {
    distance: number;
    movementDistance: number;
    maxSpeed: number;
    speed: number;
    movementSpeed: number;
  };
  duration: number;
  cost: number;
  speed: number;
}

export interface DatedCoordinate extends CoordinateDto {
  date: string;
}

export interface PathCoordinate extends DatedCoordinate {
  stats?: CoordinateStats;
}

export interface SegmentResult {
  startPosition: TimedPosition;
  endPosition: TimedPosition;
  /** At least one; the last lies at the time of the end fix. */
  coordinates: PathCoordinate[];
  uncorrectedCoordinates: DatedCoordinate[];
  stats?: SegmentStats;
}

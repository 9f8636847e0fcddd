/*
 * Cuts corrected records at the fixes and gives each segment its dated coordinates and, if
 * enabled, its statistics. The number of results so far selects the next pair of fixes, so the
 * records must come in path order and belong to the positions in `CalibrationState`. `segmentAt`
 * finds where a segment ends, and the number of its coordinates tells `do` where the next one
 * begins.
 */
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { TimeUtil } from '../foundation/time.util';
import type { BigXY } from '../foundation/types';
import type { TimedPosition } from '../positions/position-help.service';
import type { CorrectedDrData, PathCoordinate, SegmentResult } from './dr-data';
import { coordinateStats, segmentStats } from './path-stats';

/** The segment that begins at entry `start` and is the record's `index`-th. */
function segmentAt(
  record: CorrectedDrData,
  start: number,
  index: number,
  startPosition: TimedPosition,
  endPosition: TimedPosition,
): SegmentResult {
  const { time, coordinate, uncorrectedCoordinate, cost } = record;
  // The end is exclusive and needs an entry at exactly the time of the end fix. With times 10, 20,
  // 30 and an end fix at 20, the index 1 becomes 2; if nothing matches, -1 becomes 0 and the rest
  // of the record is taken.
  const end = time.indexOf(endPosition.time, start) + 1 || time.length;
  const dates = Array.from(time.subarray(start, end), TimeUtil.toIsoString);
  const dated = ([latitudes, longitudes]: BigXY, first: number): PathCoordinate[] =>
    dates.map((date, i) => ({ date, latitude: latitudes[first + i], longitude: longitudes[first + i] }));
  const coordinates = dated(coordinate, start);
  // Corrected coordinates run through the whole record, but uncorrected ones are kept for each
  // segment and so begin at 0.
  const uncorrectedCoordinates = uncorrectedCoordinate ? dated(uncorrectedCoordinate[index], 0) : [];
  const segment = { startPosition, endPosition, coordinates, uncorrectedCoordinates };
  const { enabled, onlyAtGps } = DeadReckoningConfig.stats;
  if (!enabled) return segment;

  // An entry lasts from the entry before it, and the first of a record from the start fix. The
  // statistics are worked out even under `onlyAtGps`, because the segment's totals are built from
  // them.
  const entries = coordinates.map((point, i) => {
    const entry = start + i;
    const stats = coordinateStats(
      record,
      entry,
      (time[entry] - (entry > 0 ? time[entry - 1] : startPosition.time)) / 1000,
    );
    if (!onlyAtGps) point.stats = stats;
    return stats;
  });
  const duration = (endPosition.time - startPosition.time) / 1000;
  return { ...segment, stats: segmentStats(record, start, entries, duration, cost[index]) };
}

export class PostProcessDrService {
  /** Cuts consecutive corrected records, which together cover the current fixes, into one result for each segment. */
  static do(records: CorrectedDrData[]): SegmentResult[] {
    const { positions } = CalibrationState;
    const results: SegmentResult[] = [];
    for (const record of records) {
      let entry = 0;
      // `index` restarts with each record, since costs and uncorrected paths are listed by record,
      // while `results.length` counts across them. A segment takes at least one entry, so the loop
      // moves on.
      for (let index = 0; entry < record.time.length && results.length < positions.length - 1; index++) {
        const segment = segmentAt(record, entry, index, positions[results.length], positions[results.length + 1]);
        results.push(segment);
        entry += segment.coordinates.length;
      }
    }
    return results;
  }
}

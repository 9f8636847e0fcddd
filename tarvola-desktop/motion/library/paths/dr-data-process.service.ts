/*
 * Allocates and rearranges the typed arrays that hold a path while it is built, joined and handed
 * on. A record starts at an estimated length, is replaced by a longer copy through `resize`, and
 * is narrowed by `cut` to the part in use; `combine` lays stored records end to end. The lists of
 * a record run parallel, so one index means the same entry in each. New records go through
 * `create`, which reads the settings at that moment, so two records may hold different statistics,
 * and `copy` has to cope with that.
 */
import { SEGMENT_STATISTICS } from '#common/records/motion/segment';
import { BasicCalc } from '../calc/basic.calc';
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { ArrayUtil } from '../foundation/array.util';
import { TimeUtil } from '../foundation/time.util';
import { ownBuffers } from '../thread/own-buffers';
import { type CorrectedDrData, type PathEntries, type StatArrays, type StatKey, type StoredDrData } from './dr-data';

/**
 * Stored records of 3 entries, none but an end fix, and 2 entries count 3, 1 and 2, so `combine`
 * allocates 6 and writes at offsets 0, 3 and 4. It has to use this same count for both, or
 * segments would overlap.
 */
const entryCount = ({ time, endPosition }: StoredDrData) => time.length || (endPosition ? 1 : 0);

/** Makes, grows, trims and joins lists of path entries. */
export class DrDataProcessService {
  /** The statistics that a new record holds under the current settings. */
  static activeKeys(): StatKey[] {
    // Both heading components hang on the one `heading` flag, because a mean heading can only be
    // worked out from the two together.
    const { enabled, flags } = DeadReckoningConfig.stats;
    return SEGMENT_STATISTICS.filter(
      (key) => enabled && flags[key === 'headingX' || key === 'headingY' ? 'heading' : key],
    );
  }

  static create(length: number): PathEntries {
    const stats: StatArrays = {};
    for (const key of DrDataProcessService.activeKeys()) {
      stats[key] = { delta: new Float32Array(length), average: new Float32Array(length) };
    }
    return {
      pathVector: ArrayUtil.BigXY(length),
      time: new Float64Array(length),
      distance: new Float32Array(length),
      dataCount: new Int32Array(length),
      stats,
    };
  }

  /** A record with room for the entries that samples at these times are likely to give. */
  static set(times: ArrayLike<number>): PathEntries {
    // The comparison is written so that an estimate that is not a number also falls back to the
    // number of samples. 10 samples with an estimate of 15 get 10 entries, and no samples still
    // get 1, which leaves `resize` something to multiply.
    const estimate = Math.ceil(DrDataProcessService.estimateLength(times));
    // However fine the resolution is, an entry holds at least one sample.
    return DrDataProcessService.create(Math.max(1, estimate < times.length ? estimate : times.length));
  }

  /**
   * Adds the entries due to the time resolution to those due to the distance resolution at an
   * assumed speed. With 60000 ms, steps of 10000 ms and 5 m, and 0.5 m/s, that is 6 + 30 / 5 = 12.
   */
  static estimateLength(times: ArrayLike<number>): number {
    const { resolution, speedForSizeEstimate } = DeadReckoningConfig;
    const duration = TimeUtil.duration(times);
    return Math.round(duration / resolution.time) + (speedForSizeEstimate * duration) / 1000 / resolution.distance;
  }

  static resize(record: PathEntries): PathEntries {
    // Rounding up lets even a record of length 1 grow under a factor such as 1.2. The factor must
    // be above 1: at 1 nothing is gained, and a shorter target makes `copy` throw a RangeError.
    const larger = DrDataProcessService.create(Math.ceil(record.time.length * DeadReckoningConfig.resizefactor));
    DrDataProcessService.copy(larger, record);
    return larger;
  }

  /** Views on the entries before `end`, not copies. */
  static cut(record: PathEntries, end: number, start = 0): PathEntries {
    const stats: StatArrays = {};
    for (const key of SEGMENT_STATISTICS) {
      const lists = record.stats[key];
      if (lists) stats[key] = { delta: lists.delta.subarray(start, end), average: lists.average.subarray(start, end) };
    }
    const [x, y] = record.pathVector;
    return {
      pathVector: [x.subarray(start, end), y.subarray(start, end)],
      time: record.time.subarray(start, end),
      distance: record.distance.subarray(start, end),
      dataCount: record.dataCount.subarray(start, end),
      stats,
    };
  }

  /** A new record that ends at the last of the current fixes. An empty segment adds one entry without movement. */
  static combine(records: StoredDrData[]): PathEntries {
    // At least one entry is needed to carry the end time that is written below.
    const combined = DrDataProcessService.create(Math.max(1, BasicCalc.sum(records.map(entryCount))));
    let offset = 0;
    for (const record of records) {
      // Only the time is set for an empty segment. New typed arrays hold zeros, which already mean
      // no movement and no samples.
      if (record.time.length > 0) DrDataProcessService.copy(combined, record, offset);
      else if (record.endPosition) combined.time[offset] = TimeUtil.fromString(record.endPosition.acquisitionTime);
      offset += entryCount(record);
    }
    // This must follow the loop, because copying the last record writes its own time here.
    combined.time[combined.time.length - 1] = CalibrationState.endTime;
    return combined;
  }

  /**
   * The source must fit into the target from `offset` on, otherwise `set` throws. Statistics that
   * the target lacks are dropped, and those that only the target has stay zero for these entries.
   */
  static copy(target: PathEntries, source: StoredDrData, offset = 0): void {
    target.pathVector.forEach((values, axis) => values.set(source.pathVector[axis], offset));
    target.time.set(source.time, offset);
    target.distance.set(source.distance, offset);
    target.dataCount.set(source.dataCount, offset);
    for (const key of SEGMENT_STATISTICS) {
      const lists = source.stats[key];
      if (!lists) continue;
      target.stats[key]?.average.set(lists.average, offset);
      target.stats[key]?.delta.set(lists.delta, offset);
    }
  }

  static transferList({
    time,
    dataCount,
    distance,
    coordinate,
    uncorrectedCoordinate = [],
    stats,
  }: CorrectedDrData): ArrayBuffer[] {
    // Each statistic contributes two lists. The uncorrected coordinates come as one pair of lists
    // for each segment, so flattening by one level below yields the lists themselves.
    const statLists = Object.values(stats).flatMap(({ average, delta }) => [average, delta]);
    return ownBuffers([
      time,
      dataCount,
      distance.direct,
      distance.full,
      ...coordinate,
      ...uncorrectedCoordinate.flat(),
      ...statLists,
    ]);
  }
}

/*
 * Turns the sums in a corrected record into means, rates and speeds, for one entry or for a whole
 * segment. Both exported functions leave the sensor values to `sensorStats`, which works on a
 * range of entries whose end is exclusive. Distances and top speeds of a segment are instead
 * totalled from its entry statistics, so `coordinateStats` has to run for those entries first.
 * Headings use the calibration angle that is set at the time of the call.
 */
import { BasicCalc } from '../calc/basic.calc';
import { FloatCalc } from '../calc/float.calc';
import { XYCalc } from '../calc/xy.calc';
import { CalibrationState } from '../calibration/calibration-state';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { DegUtil } from '../foundation/deg.util';
import type { Vector2 } from '../foundation/types';
import type { CoordinateStats, CorrectedDrData, SegmentStats, SensorStats } from './dr-data';

const plainKeys = ['roll', 'pitch', 'vedba'] as const;

/** Turns the sums of the entries from `start` up to `end` into means and rates. */
function sensorStats({ stats, dataCount }: CorrectedDrData, start: number, end: number, seconds: number): SensorStats {
  const sum = (list: Float32Array) => FloatCalc.sumPart(list, start, end);
  const samples = BasicCalc.sum(dataCount.subarray(start, end));
  const result: SensorStats = {};
  for (const key of plainKeys) {
    const lists = stats[key];
    if (!lists) continue;
    // Roll and pitch are summed in radians and converted here, whereas VeDBA is no angle and stays
    // as it is.
    const [total, change] = [lists.average, lists.delta].map((list) =>
      key === 'vedba' ? sum(list) : DegUtil.fromRadian(sum(list)),
    );
    // Dividing the total by all samples weights the entries properly: 2 samples summing to 40 and
    // 8 summing to 60 give 100 / 10 = 10, not the mean of 20 and 7.5. Without samples the average
    // is 0 instead of NaN, and an unchanged value gives a rate of 0 even over 0 seconds.
    result[key] = { average: samples && total / samples, delta: change && change / seconds };
  }
  // Angles can't be averaged directly, since 350 and 10 degrees would give 180. The summed
  // components point to 0 instead, and as only their direction counts, they need no division by
  // the samples.
  const { headingX, headingY } = stats;
  if (headingX && headingY) {
    // The sums are those of the sensor, which the calibration's angle turns into the animal's.
    const direction: Vector2 = [sum(headingX.average), sum(headingY.average)];
    XYCalc.rotate(direction, CalibrationState.optimize.angle);
    result.heading = {
      average: DegUtil.fromRadian(XYCalc.headingAngle(direction)),
      delta: DegUtil.fromRadian(sum(headingX.delta)) / seconds,
    };
  }
  return result;
}

/** `duration` is in seconds. */
export function coordinateStats(record: CorrectedDrData, entry: number, duration: number): CoordinateStats {
  const distance = record.distance.direct[entry];
  const full = record.distance.full[entry];
  return {
    duration,
    dataFrequency: record.dataCount[entry] / duration,
    distance,
    speed: distance / duration,
    fullResolution: { distance: full, speed: full / duration },
    ...sensorStats(record, entry, entry + 1, duration),
  };
}

/** `entries` are the statistics of the segment's coordinates, which begin at entry `start` of the record. */
export function segmentStats(
  record: CorrectedDrData,
  start: number,
  entries: CoordinateStats[],
  duration: number,
  cost: number,
): SegmentStats {
  const end = start + entries.length;
  // The straight-line speed decides, so an entry that circles back to its beginning doesn't count
  // as moving, however long its full path is. A speed exactly at the limit doesn't count either.
  const moving = entries.filter(({ speed }) => speed > DeadReckoningConfig.stats.movementQualifierInMeterPerSecond);
  const all = totals(entries);
  const movement = totals(moving);
  return {
    distance: all.direct,
    dataFrequency: BasicCalc.sum(record.dataCount.subarray(start, end)) / duration,
    maxSpeed: all.maxSpeed,
    movement: { duration: movement.duration, distance: movement.direct, speed: movement.direct / movement.duration },
    fullResolution: {
      distance: all.full,
      movementDistance: movement.full,
      maxSpeed: all.maxFullSpeed,
      speed: all.full / duration,
      movementSpeed: movement.full / movement.duration,
    },
    ...sensorStats(record, start, end, duration),
    duration,
    cost,
    speed: all.direct / duration,
  };
}

/**
 * An empty list gives zeros. A speed that is NaN fails the comparisons and so leaves the maxima as
 * they were.
 */
function totals(entries: CoordinateStats[]) {
  const total = { duration: 0, direct: 0, full: 0, maxSpeed: 0, maxFullSpeed: 0 };
  for (const { duration, distance, speed, fullResolution } of entries) {
    total.duration += duration;
    total.direct += distance;
    total.full += fullResolution.distance;
    if (speed > total.maxSpeed) total.maxSpeed = speed;
    if (fullResolution.speed > total.maxFullSpeed) total.maxFullSpeed = fullResolution.speed;
  }
  return total;
}

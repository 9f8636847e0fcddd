/*
 * Joins the fits of both sensors and the field's angle into the record of one time span, dated at
 * its middle.
 */
import type { OffsetRecord } from '../calibration/calibration-result';
import { TimeUtil } from '../foundation/time.util';
import type { TimeWindow } from '../foundation/types';
import type { AccFit, MagFit } from './sensor-fits';

/** In the field order in which calibrations store it. */
export function offsetRecord(
  acc: AccFit,
  mag: MagFit,
  magAngle: number,
  [startTime, endTime]: TimeWindow,
): OffsetRecord {
  // Taken apart because `magAngle` has its place between `magRadius` and `magScale`.
  const { magOffset, magRadius, magScale } = mag;
  return {
    ...acc,
    magOffset,
    magRadius,
    magAngle,
    magScale,
    time: TimeUtil.mid(startTime, endTime),
    startTime,
    endTime,
  };
}

/*
 * Answers which sensor offsets apply at an instant. Each call reads the power cycle setting, then
 * either takes the record whose cycle holds the instant or blends the two records around a
 * fractional index. The list must not be empty and, for the blend, must ascend in time.
 */
import { BasicCalc } from '../calc/basic.calc';
import { XYZCalc } from '../calc/xyz.calc';
import type { OffsetRecord, SensorOffsets } from '../calibration/calibration-result';
import { SampleConfig } from '../config/sample.config';

/** The fractional index of an instant, taking the records as evenly spaced and never leaving the list. */
export function evenPosition(records: { time: number }[], time: number): number {
  const last = records.length - 1;
  if (time <= records[0].time) return 0;
  if (time >= records[last].time) return last;
  // Between the ends only the outer times count: with records at 0, 10 and 30, the instant 15
  // gives 15 / 30 * 2 = 1, the middle record.
  return BasicCalc.fraction(records[0].time, records[last].time, time) * last;
}

function interpolate(a: SensorOffsets, b: SensorOffsets, fraction: number): SensorOffsets {
  return {
    accOffset: XYZCalc.interpolate(a.accOffset, b.accOffset, fraction),
    accRadius: BasicCalc.interpolate(a.accRadius, b.accRadius, fraction),
    magOffset: XYZCalc.interpolate(a.magOffset, b.magOffset, fraction),
    magRadius: BasicCalc.interpolate(a.magRadius, b.magRadius, fraction),
    magAngle: BasicCalc.interpolate(a.magAngle, b.magAngle, fraction),
    magScale: BasicCalc.interpolate(a.magScale || 0, b.magScale || 0, fraction),
  };
}

function findInterpolatedOffset(offsets: OffsetRecord[], time: number): SensorOffsets {
  const position = evenPosition(offsets, time);
  const { index, fraction } = BasicCalc.extrapolate(position);
  // A fraction of 0 ends here, so the last position does not reach for a record beyond the list.
  if (!SampleConfig.doInterpolate || fraction === 0) return offsets[Math.round(position)];
  return interpolate(offsets[index], offsets[index + 1], fraction);
}

/** An offset jumps at a restart, so power cycles are never blended. */
function findCycle(offsets: OffsetRecord[], time: number): OffsetRecord {
  const distance = (record: OffsetRecord) => Math.abs(record.time - time);
  // Between two cycles the record with the nearer `time` wins, and on a tie the earlier one.
  return (
    offsets.find(({ startTime, endTime }) => startTime <= time && time <= endTime) ??
    offsets.reduce((nearest, record) => (distance(record) < distance(nearest) ? record : nearest))
  );
}

export function lookupOffset(offsets: OffsetRecord[], time: number): SensorOffsets {
  return (SampleConfig.powerCycle.enable ? findCycle : findInterpolatedOffset)(offsets, time);
}

import { AttitudeConfig, type AttitudeRange } from '../config/attitude.config';
import { OptimizeConfig } from '../config/optimize.config';
import { ProcessConfig } from '../config/process.config';
import type { TimedPosition } from '../positions/position-help.service';

/** The segment of each sample, `maxPosition` for none. A sample at a fix belongs to the segment that starts there. */
export function positionIndex(time: Float64Array, positions: TimedPosition[]): Uint16Array {
  const segments = new Uint16Array(time.length).fill(ProcessConfig.maxPosition);
  let passed = 0;
  for (let i = 0; i < time.length; i++) {
    while (passed < positions.length && positions[passed].time <= time[i]) passed++;
    if (passed > 0 && passed < positions.length) segments[i] = passed - 1;
  }
  return segments;
}

/** The speed bin of each sample, `maxSteps` for one that is too calm to count as movement. */
export function velocitorIndex(avVedba: Float32Array): Uint8Array {
  const { step, maxSteps } = OptimizeConfig.velocitor;
  const { start, size, count } = step;
  const top = start + count * size;
  const bins = new Uint8Array(avVedba.length);
  for (let i = 0; i < bins.length; i++) {
    const vedba = avVedba[i];
    if (vedba < start) bins[i] = maxSteps;
    else bins[i] = vedba < top ? (vedba - start) / size : count;
  }
  return bins;
}

/** A band of `2 * count` bins round each border of the window, and one bin for everything between the bands. */
export const attitudeBinCount = ({ step }: AttitudeRange): number => 4 * step.count + 1;

/** The bin of each angle, `maxCount` for one beyond the bands. */
export function attitudeIndex(angles: Float32Array, { min, max, step }: AttitudeRange, zoom: number): Uint8Array {
  const { count } = step;
  const width = step.size / zoom;
  const reach = count * width;
  const low = min - reach;
  const high = max + reach;
  const bins = new Uint8Array(angles.length);
  for (let i = 0; i < bins.length; i++) {
    const angle = angles[i];
    if (angle < low || angle >= high) bins[i] = AttitudeConfig.maxCount;
    else if (angle <= min + reach) bins[i] = (angle - low) / width;
    else if (angle >= max - reach) bins[i] = Math.min(4 * count, 4 * count + 1 - (high - angle) / width);
    else bins[i] = 2 * count;
  }
  return bins;
}

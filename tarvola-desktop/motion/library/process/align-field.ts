/*
 * Resamples a three-axis series onto other times, by interpolation or by the nearest sample,
 * depending on the settings. Both ways pass once through the two lists with an index that never
 * moves back, so each list must ascend. The values go into the caller's `aligned` lists, which
 * need room for all `times` and are also returned.
 */
import { BasicCalc } from '../calc/basic.calc';
import { ProcessConfig } from '../config/process.config';
import type { XYZ } from '../foundation/types';
import type { TimedSamples } from '../sectors/sector-run';

/** The field at each of the ascending `times`. Before its first sample and after its last, that sample holds. */
export function alignField(field: TimedSamples, times: Float64Array, aligned: XYZ): XYZ {
  if (ProcessConfig.doInterpolateMag) interpolateField(field, times, aligned);
  else takeNearest(field, times, aligned);
  return aligned;
}

/** Half-way between two samples, the later one is taken. */
function takeNearest({ time: fieldTimes, data: [x, y, z] }: TimedSamples, times: Float64Array, aligned: XYZ): void {
  const [alignedX, alignedY, alignedZ] = aligned;
  const last = fieldTimes.length - 1;
  let nearest = 0;
  let nearestTime = fieldTimes[0];
  // Infinity stands for no further sample and ends the loop below at the last one.
  let nextTime = last > 0 ? fieldTimes[1] : Infinity;
  for (let i = 0; i < times.length; i++) {
    const time = times[i];
    // With samples at 0, 10 and 20, a time of 5 is equally far from the first two and moves on to
    // 10, while 17 passes 10 and stops at 20.
    while (time - nearestTime >= nextTime - time) {
      nearestTime = nextTime;
      nextTime = ++nearest < last ? fieldTimes[nearest + 1] : Infinity;
    }
    alignedX[i] = x[nearest];
    alignedY[i] = y[nearest];
    alignedZ[i] = z[nearest];
  }
}

function interpolateField(
  { time: fieldTimes, data: [x, y, z] }: TimedSamples,
  times: Float64Array,
  aligned: XYZ,
): void {
  const [alignedX, alignedY, alignedZ] = aligned;
  const last = fieldTimes.length - 1;
  let before = 0;
  for (let i = 0; i < times.length; i++) {
    const time = times[i];
    while (before < last && fieldTimes[before + 1] <= time) before++;
    // False before the first sample, after the last and exactly on one. `after` then equals
    // `before`, so no index runs past the end and the sample is taken unchanged.
    const isBetween = before < last && time > fieldTimes[before];
    const after = isBetween ? before + 1 : before;
    const fraction = isBetween ? BasicCalc.fraction(fieldTimes[before], fieldTimes[after], time) : 0;
    alignedX[i] = BasicCalc.interpolate(x[before], x[after], fraction);
    alignedY[i] = BasicCalc.interpolate(y[before], y[after], fraction);
    alignedZ[i] = BasicCalc.interpolate(z[before], z[after], fraction);
  }
}

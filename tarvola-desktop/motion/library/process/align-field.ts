import { BasicCalc } from '../calc/basic.calc';
import { ProcessConfig } from '../config/process.config';
import { ArrayUtil } from '../foundation/array.util';
import type { XYZ } from '../foundation/types';

export interface TimedSamples {
  time: Float64Array;
  data: XYZ;
}

/** The field at each of the ascending `times`. Before its first sample and after its last, that sample holds. */
export function alignField(field: TimedSamples, times: Float64Array): XYZ {
  const { doInterpolateMag } = ProcessConfig;
  const fieldTimes = field.time;
  const last = fieldTimes.length - 1;
  const [x, y, z] = field.data;
  const aligned = ArrayUtil.XYZ(times.length);
  const [alignedX, alignedY, alignedZ] = aligned;
  let before = 0;
  for (let i = 0; i < times.length; i++) {
    const time = times[i];
    while (before < last && fieldTimes[before + 1] <= time) before++;
    const isBetween = before < last && time > fieldTimes[before];
    const after = isBetween ? before + 1 : before;
    const fraction = isBetween ? BasicCalc.fraction(fieldTimes[before], fieldTimes[after], time) : 0;
    if (doInterpolateMag) {
      alignedX[i] = BasicCalc.interpolate(x[before], x[after], fraction);
      alignedY[i] = BasicCalc.interpolate(y[before], y[after], fraction);
      alignedZ[i] = BasicCalc.interpolate(z[before], z[after], fraction);
    } else {
      const nearest = fraction < 0.5 ? before : after;
      alignedX[i] = x[nearest];
      alignedY[i] = y[nearest];
      alignedZ[i] = z[nearest];
    }
  }
  return aligned;
}

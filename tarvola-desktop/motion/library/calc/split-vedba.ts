import { ProcessConfig } from '../config/process.config';
import type { XYZ } from '../foundation/types';
import { XYZDataCalc } from './xyz-data.calc';

/**
 * VeDBA against a static part that points along the long moving average and is scaled by the ratio of the long
 * average's length to the short one's. `dt` is the mean sample interval.
 */
export function splitVedba(acc: XYZ, dt: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
  const windows = ProcessConfig.movingTimeWindow.vedba;
  const [longX, longY, longZ] = XYZDataCalc.movingAverage(acc, windows.direction / dt, startAcc, endAcc);
  const [shortX, shortY, shortZ] = XYZDataCalc.movingAverage(acc, windows.magnitude / dt, startAcc, endAcc);
  const [x, y, z] = acc;
  const vedba = new Float32Array(x.length);
  // Written out in scalars, because this runs for every sample of a recording.
  for (let i = 0; i < x.length; i++) {
    const longSquare = longX[i] * longX[i] + longY[i] * longY[i] + longZ[i] * longZ[i];
    const ratio = Math.sqrt(longSquare / (shortX[i] * shortX[i] + shortY[i] * shortY[i] + shortZ[i] * shortZ[i]));
    const dynamicX = x[i] - longX[i] * ratio;
    const dynamicY = y[i] - longY[i] * ratio;
    const dynamicZ = z[i] - longZ[i] * ratio;
    vedba[i] = Math.sqrt(dynamicX * dynamicX + dynamicY * dynamicY + dynamicZ * dynamicZ);
  }
  return vedba;
}

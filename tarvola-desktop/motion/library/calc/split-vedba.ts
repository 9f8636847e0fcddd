import { ProcessConfig } from '../config/process.config';
import { reusedList, reusedXYZ } from '../foundation/reused-lists';
import type { XYZ } from '../foundation/types';
import { XYZDataCalc } from './xyz-data.calc';

const longMeans = reusedXYZ();
const shortMeans = reusedXYZ();
const ratioList = reusedList<Float64Array>(Float64Array);

/**
 * VeDBA against a static part that points along the long moving average and is scaled by the ratio of the long
 * average's length to the short one's. `dt` is the mean sample interval.
 */
export function splitVedba(
  acc: XYZ,
  dt: number,
  startAcc?: XYZ,
  endAcc?: XYZ,
  vedba: Float32Array = new Float32Array(acc[0].length),
): Float32Array {
  const { direction, magnitude } = ProcessConfig.movingTimeWindow.vedba;
  const long = XYZDataCalc.movingAverage(acc, direction / dt, startAcc, endAcc, longMeans(vedba.length));
  const short = XYZDataCalc.movingAverage(acc, magnitude / dt, startAcc, endAcc, shortMeans(vedba.length));
  return dynamicLengths(acc, long, lengthRatios(long, short, ratioList(vedba.length)), vedba);
}

// Written out in scalars, because these run for every sample of a recording.
function lengthRatios([longX, longY, longZ]: XYZ, [shortX, shortY, shortZ]: XYZ, ratios: Float64Array): Float64Array {
  for (let i = 0; i < ratios.length; i++) {
    const longSquare = longX[i] * longX[i] + longY[i] * longY[i] + longZ[i] * longZ[i];
    ratios[i] = Math.sqrt(longSquare / (shortX[i] * shortX[i] + shortY[i] * shortY[i] + shortZ[i] * shortZ[i]));
  }
  return ratios;
}

function dynamicLengths([x, y, z]: XYZ, [longX, longY, longZ]: XYZ, ratios: Float64Array, vedba: Float32Array) {
  for (let i = 0; i < ratios.length; i++) {
    const dynamicX = x[i] - longX[i] * ratios[i];
    const dynamicY = y[i] - longY[i] * ratios[i];
    const dynamicZ = z[i] - longZ[i] * ratios[i];
    vedba[i] = Math.sqrt(dynamicX * dynamicX + dynamicY * dynamicY + dynamicZ * dynamicZ);
  }
  return vedba;
}

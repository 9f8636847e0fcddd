import { ProcessConfig } from '../config/process.config';
import type { XYZ } from '../foundation/types';
import { FloatCalc } from './float.calc';
import { XYZDataCalc } from './xyz-data.calc';

/**
 * VeDBA against a static part that points along the long moving average and is scaled by the ratio of the long
 * average's length to the short one's. `dt` is the mean sample interval.
 */
export function splitVedba(acc: XYZ, dt: number, startAcc?: XYZ, endAcc?: XYZ): Float32Array {
  const windows = ProcessConfig.movingTimeWindow.vedba;
  const long = XYZDataCalc.movingAverage(acc, windows.direction / dt, startAcc, endAcc);
  const short = XYZDataCalc.movingAverage(acc, windows.magnitude / dt, startAcc, endAcc);
  const inverseRatios = FloatCalc.divides(XYZDataCalc.magnitude(short), XYZDataCalc.magnitude(long));
  return XYZDataCalc.vedbas(acc, XYZDataCalc.divides(long, inverseRatios));
}

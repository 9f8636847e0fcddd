/*
 * Starts from the sampled mounting planes and, if the chunk is active enough, turns them about the
 * roll axis: first by half a turn if they are upside down, then by the mean roll that is left.
 */
import { FloatCalc } from '../calc/float.calc';
import { XYZDataCalc } from '../calc/xyz-data.calc';
import { XYZCalc } from '../calc/xyz.calc';
import type { Planes } from '../calibration/calibration-result';
import { ProcessConfig } from '../config/process.config';
import type { XYZ } from '../foundation/types';
import { SampleService } from '../sampling/sample.service';

const rolled = ({ rollPlane, pitchPlane, downVector }: Planes, angle: number): Planes => ({
  rollPlane,
  pitchPlane: XYZCalc.rotateVector(pitchPlane, rollPlane, angle),
  downVector: XYZCalc.rotateVector(downVector, rollPlane, angle),
});

/** The mounting planes of one chunk, following a collar that has slid round the neck of a moving animal. */
export function rollCorrection(vedba: Float32Array, staticAcc: XYZ): Planes {
  const { doFlipUpside, doAdjust, minVedba } = ProcessConfig.rollCorrection;
  let planes = SampleService.planes();
  if ((!doFlipUpside && !doAdjust) || FloatCalc.average(vedba) < minVedba) return planes;

  // Reads `planes` anew at each call, so the adjustment measures what remains after the flip.
  const roll = () => XYZDataCalc.attitude(staticAcc, planes.downVector, planes.rollPlane);
  // Without the absolute values, rolls of 3 and -3 would average to 0 and hide the flip.
  if (doFlipUpside && FloatCalc.average(FloatCalc.abs(roll())) > Math.PI / 2) planes = rolled(planes, Math.PI);
  return doAdjust ? rolled(planes, FloatCalc.average(roll())) : planes;
}

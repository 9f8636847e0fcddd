import { XYZCalc } from '../calc/xyz.calc';
import type { AttitudeWindow } from '../calibration/calibration-result';
import { OptimizeConfig } from '../config/optimize.config';
import { velocitorIndex } from './bins';
import type { SmoothedChunk } from './chunk-records';

/*
 * Angles are compared without an arctangent: for a direction (along, across), `turn` divided by `size` grows with its
 * angle, from -2 to 2 over the full circle.
 */

const size = (along: number, across: number) => Math.abs(along) + Math.abs(across);

function turn(along: number, across: number): number {
  const turned = size(along, across) - along;
  return across < 0 ? -turned : turned;
}

function bound(angle: number): number {
  if (Math.abs(angle) > Math.PI) return angle * Infinity;
  const [along, across] = [Math.cos(angle), Math.sin(angle)];
  return turn(along, across) / size(along, across);
}

function isOutside(along: number, across: number, low: number, high: number): boolean {
  if (along === 0) along = 1e-6;
  const turned = turn(along, across);
  const divisor = size(along, across);
  return turned < low * divisor || turned > high * divisor;
}

/**
 * Turns step lengths from g·s into metres, in place. A sample gets 0 when it is too calm, or when its roll or pitch,
 * as `XYZDataCalc.attitude` measures them, lies outside the window.
 */
export function applySpeedFactors(
  lengths: Float32Array,
  { avVedba, staticAcc: [accX, accY, accZ], planes: { downVector, rollPlane, pitchPlane } }: SmoothedChunk,
  { roll, pitch }: AttitudeWindow,
  velocitors: Float64Array,
): void {
  const { maxSteps } = OptimizeConfig.velocitor;
  const bins = velocitorIndex(avVedba);
  const [rollAlongX, rollAlongY, rollAlongZ] = XYZCalc.closestPointOnPlane(downVector, rollPlane);
  const [rollAcrossX, rollAcrossY, rollAcrossZ] = XYZCalc.cross(rollPlane, downVector);
  const [pitchAlongX, pitchAlongY, pitchAlongZ] = XYZCalc.closestPointOnPlane(downVector, pitchPlane);
  const [pitchAcrossX, pitchAcrossY, pitchAcrossZ] = XYZCalc.cross(pitchPlane, downVector);
  const [minRoll, maxRoll, minPitch, maxPitch] = [roll.min, roll.max, pitch.min, pitch.max].map(bound);
  // Written out in scalars, because this runs for every sample of a recording.
  for (let i = 0; i < lengths.length; i++) {
    const x = accX[i];
    const y = accY[i];
    const z = accZ[i];
    const rollAlong = x * rollAlongX + y * rollAlongY + z * rollAlongZ;
    const rollAcross = x * rollAcrossX + y * rollAcrossY + z * rollAcrossZ;
    const pitchAlong = x * pitchAlongX + y * pitchAlongY + z * pitchAlongZ;
    const pitchAcross = x * pitchAcrossX + y * pitchAcrossY + z * pitchAcrossZ;
    const isDropped =
      bins[i] === maxSteps ||
      isOutside(rollAlong, rollAcross, minRoll, maxRoll) ||
      isOutside(pitchAlong, pitchAcross, minPitch, maxPitch);
    lengths[i] = isDropped ? 0 : lengths[i] * velocitors[bins[i]];
  }
}

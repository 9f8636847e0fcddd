/*
 * Holds the default settings for sampling and for the fits, from manual offsets to the step and
 * damping rules of the Levenberg-Marquardt solver. The user-facing set is cloned and then extended
 * with internal limits.
 */
import type { Vector3 } from '#common/records/geometry';
import { TimeUtil } from '../foundation/time.util';

/**
 * The `Vector3` annotation makes each literal below a checked triple; an inferred type would widen
 * to a number array of no fixed length.
 */
const manualOffset = (enabled: boolean, offset: Vector3) => ({ enabled, offset });

export const UserSampleConfig = {
  threads: 0,
  time: { window: TimeUtil.days(40), step: TimeUtil.days(40) },
  /** Sectors sampled in each window. */
  amount: 14_000,
  minVedba: { acc: 0.03, mag: 0.03, plane: 0.03 },
  doInterpolate: true,
  powerCycle: {
    enable: false,
    amount: 5000,
    ffSectors: { min: 1, max: 64 },
    gap: { min: TimeUtil.seconds(6), max: TimeUtil.seconds(140) },
    time: { min: TimeUtil.hours(24), max: TimeUtil.hours(24.33) },
  },
  mag: { maxAngleVedba: 0.05, maxMagnitude: 5, cutPercent: { top: 2, bottom: 1 }, extraLoops: 1 },
  reduceDuplicates: { mag: { enabled: true, resolution: 0.001 }, acc: { enabled: true, resolution: 0.001 } },
  manual: {
    addMag: manualOffset(true, [0, 0, 0]),
    addAcc: manualOffset(true, [0, 0, 0]),
    /** Degrees, unlike every other angle here. */
    addPlaneAngle: { enabled: true, yaw: 0, pitch: 0, roll: 0 },
    mag: manualOffset(false, [-0.197, 0.135, -0.111]),
    acc: manualOffset(false, [0.195, 0.185, -0.06]),
  },
  levenbergMarquardt: {
    doRoot: { circle: true, sphere: true, plane: true },
    radius: { acc: { doFix: false, doLimit: true }, mag: { doFix: false, doLimit: true } },
  },
  doFlipTilt: false,
};

/**
 * The clone keeps the two exported objects from sharing nested settings.
 */
const user = structuredClone(UserSampleConfig);
const { doRoot, radius } = user.levenbergMarquardt;

/**
 * The later `levenbergMarquardt` key replaces the one from the spread as a whole, without merging.
 * So `doRoot` and `radius` are carried over by hand, and a new user setting in that group is lost
 * unless it is added here too.
 */
export const SampleConfig = {
  ...user,
  levenbergMarquardt: {
    doRoot,
    radius: {
      acc: { ...radius.acc, initial: 1, min: 0.85, max: 1.1 },
      /** `start` and `end` are the field strengths expected at the equator and at the poles. */
      mag: { ...radius.mag, start: 0.3, end: 0.6, doEstimate: true, doStartFix: true, min: 0.25, max: 0.7 },
    },
    step: {
      min: 4,
      max: { fast: 20, normal: 100 },
      delta: { fast: 0.01, normal: 0.0001 },
      length: { initial: 1, factor: 0.9 },
    },
    lambda: { initial: 0.01, factor: 2 },
  },
  doExport: false,
};

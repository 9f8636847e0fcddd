import { DegUtil } from '../foundation/deg.util';

const range = (limitInDegrees: number, stepInDegrees: number, count: number) => ({
  min: DegUtil.toRadian(-limitInDegrees),
  max: DegUtil.toRadian(limitInDegrees),
  step: { size: DegUtil.toRadian(stepInDegrees), count },
});

export type AttitudeRange = ReturnType<typeof range>;

export const UserAttitudeConfig = {
  enabled: true,
  roll: range(18.1, 3, 6),
  pitch: range(24.1, 4, 6),
  /** Each further round divides the grid step by `factor`. */
  zoom: { count: 0, factor: 6 },
};

export const AttitudeConfig = {
  ...structuredClone(UserAttitudeConfig),
  /** Stands for both ranges while the search is off. */
  full: range(180, 0, 0),
  /** Marks a sample outside the searched range. */
  maxCount: 255,
};

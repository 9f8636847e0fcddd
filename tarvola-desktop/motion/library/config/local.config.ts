import { DegUtil } from '../foundation/deg.util';
import { TimeUtil } from '../foundation/time.util';

export const UserLocalConfig = {
  enabled: false,
  time: { window: TimeUtil.minutes(30), step: TimeUtil.minutes(20) },
  minData: 30,
  /** How far the magnetic inclination may lie above and below the expected one. */
  angleDelta: { max: DegUtil.toRadian(6), min: DegUtil.toRadian(3) },
  minVedba: 0.044,
  radiusPercent: { mag: { max: 110, min: 80 }, local: { max: 134, min: 84 } },
  doInterpolate: true,
};

export const LocalConfig = {
  ...structuredClone(UserLocalConfig),
  /** Milliseconds skipped after each accepted sample. */
  gap: 0,
};

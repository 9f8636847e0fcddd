import { MotionErrorEnum } from '#common/motion-error.enum';
import { Check } from '#desktop/database/checks/check';
import { DEFAULT_TIME_WINDOW } from '../../library/config/calibrate.config';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { DrStateService, type TrialRecord } from './dr-state.service';

/** Fixes that all lie at one point cost nothing, and useless samples cost not a number. Neither is a calibration. */
export function isUsableCost(cost: number): boolean {
  return Number.isFinite(cost) && cost > 0;
}

/** Calibrates on the current calibration's fixes, and answers the update that stores the results. */
export async function runCalibration(record: TrialRecord) {
  // The library would cut a long span into windows, but a stored calibration stays one.
  const { timeWindow = DEFAULT_TIME_WINDOW } = record.config;
  const whole = { ...record, config: { ...record.config, timeWindow: Number.MAX_SAFE_INTEGER } };
  const [result] = await DeadReckoningEndpoint.calibrate(DrStateService.positions(), whole);
  Check.do(result, MotionErrorEnum.NO_USED_POSITIONS);
  const { cost, config, sample, attitude, optimize, locals = null } = result;
  return { cost, config: { ...config, timeWindow }, sample, attitude, optimize, locals };
}

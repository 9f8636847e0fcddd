/*
 * Runs the first calibration of a record and offers the fixed trials that follow it. Each trial
 * takes the current record from DrStateService, changes a setting and leaves the run to the shared
 * trial functions.
 */
import { MotionErrorEnum } from '#common/motion-error.enum';
import { Check } from '#desktop/database/checks/check';
import { DegUtil } from '../../library/foundation/deg.util';
import { readSetting } from './config-path';
import { DrStateService } from './dr-state.service';
import { isUsableCost, runCalibration } from './run-calibration';
import { attitudeTrial, doStep, flipped, type StepRequest, trial } from './trial';

const DEFAULT_MIN_VEDBA = 0.03;
const NARROW_ROLL = { limit: DegUtil.toRadian(6.1), stepSize: DegUtil.toRadian(1) };

const doTrialStep = (request: StepRequest) => doStep(request, false);

/** The first calibration run of a record, and the fixed trials that come before its refinement. */
export class DrCalibrateService {
  /** Every calibration starts from the settings that the session's first one has at this moment. */
  static async do(): Promise<void> {
    // Cloned, so that changes made during the run do not reach the first calibration's own
    // settings.
    const config = structuredClone(DrStateService.first().config ?? {});
    const update = await runCalibration({ ...DrStateService.copyCalibration(), config });
    // Checked before the update, so a run with an unusable cost leaves the stored record as it
    // was.
    Check.do(isUsableCost(update.cost), `${MotionErrorEnum.INVALID_CALIBRATION}: the cost is ${update.cost}`);
    await DrStateService.updateCalibration(update);
    DrStateService.send();
  }

  static powerCycleTrial(): Promise<void> {
    return doTrialStep(flipped('sample.powerCycle.enable'));
  }

  /** Tries 0, or the default when 0 has been taken over from the first calibration. */
  static minVedbaTrial(): Promise<void> {
    // Setting 0 again would change nothing, hence 0.03 in that case. The first calibration gets 0
    // whatever its value is.
    const key = 'sample.minVedba.acc';
    const isTakenOver = !DrStateService.isFirst() && readSetting(DrStateService.calibration().config, key) === 0;
    return doTrialStep({ key, step: 0, set: isTakenOver ? DEFAULT_MIN_VEDBA : 0 });
  }

  static rollTrial(): Promise<void> {
    const { limit, stepSize } = NARROW_ROLL;
    // Clears only the attitude of the record itself; the attitude settings in its config stay and
    // are narrowed below.
    const record = { ...DrStateService.copyCalibration(), attitude: undefined };
    const roll = record.config.attitude?.roll;
    if (roll?.step) Object.assign(roll, { min: -limit, max: limit, step: { ...roll.step, size: stepSize } });
    return trial(record, { key: 'attitude.roll.max', step: 0, set: limit, value: limit });
  }

  static velocitorTrial(): Promise<void> {
    return doTrialStep({ key: 'optimize.velocitor.step.size', step: 0, set: 0.04 });
  }

  static localTrial(): Promise<void> {
    return doTrialStep(flipped('local.enabled'));
  }

  static settleAttitude(): Promise<void> {
    return attitudeTrial(DrStateService.copyCalibration(), (step) => {
      // Halves a step size only where there is one: 0.2 becomes 0.1, while undefined stays
      // undefined.
      step.count = 3;
      step.size &&= step.size / 2;
    });
  }
}

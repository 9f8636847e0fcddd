import {
  isKeyDone,
  keyHistory,
  needsRecalibrate,
  type RefineKey,
  refineKeys1,
  refineKeys2,
} from '#desktop/database/entities/motion/refine-keys';
import { DrGenerateService } from './dr-generate.service';
import { DrStateService } from './dr-state.service';
import { attitudeTrial, doStep, flipped, type StepRequest } from './trial';

/** Improves the current calibration one setting at a time. Its recorded steps alone decide what is tried next. */
export class DrRefineService {
  /** A key goes on in the direction that improves; when its very first step fails, it turns round once. */
  static nextStep(keys: readonly RefineKey[]): StepRequest | undefined {
    const steps = DrStateService.refineSteps();
    const key = keys.find((candidate) => !isKeyDone(steps, candidate));
    const latest = key && keyHistory(steps, key).at(-1);
    return latest ? { ...key, step: latest.didImprove ? latest.step : -latest.step } : key;
  }

  static timesTried(key: string): number {
    return DrStateService.refineSteps().filter((step) => step.key === key).length;
  }

  static hasStartedRound1(): boolean {
    return keyHistory(DrStateService.refineSteps(), refineKeys1[0]).length > 0;
  }

  static isDoneRound1(): boolean {
    return !DrRefineService.nextStep(refineKeys1);
  }

  static hasStartedRound2(): boolean {
    const isPastRound1 = DrRefineService.timesTried('sample.powerCycle.enable') > 1;
    return isPastRound1 || keyHistory(DrStateService.refineSteps(), refineKeys2[0]).length > 0;
  }

  /** Once in a run: with the clock before the cutoff, the recalibration itself counts as outdated. */
  static shouldRecalibrate(): boolean {
    const isDue = !DrRefineService.nextStep(refineKeys2) && needsRecalibrate(DrStateService.refineSteps());
    return isDue && !DrStateService.recalibratedIds.has(DrStateService.calibration().id);
  }

  static async round(keys: readonly RefineKey[]): Promise<void> {
    for (let request = DrRefineService.nextStep(keys); request; request = DrRefineService.nextStep(keys)) {
      await doStep(request);
    }
    await DrGenerateService.generate();
  }

  /** Tries a switch the other way once more, between the two rounds. */
  static async intermediateStep(key: string): Promise<void> {
    await doStep(flipped(key));
    await DrGenerateService.generate();
  }

  /** Samples afresh within the kept attitude window. The paths are made anew whether that improves the cost or not. */
  static async recalibrate(): Promise<void> {
    const record = { ...DrStateService.copyCalibration(), sample: undefined, locals: undefined };
    await attitudeTrial(record, (step) => (step.count = 0));
    DrStateService.recalibratedIds.add(DrStateService.calibration().id);
    await DrStateService.discardData();
    await DrGenerateService.generate();
  }
}

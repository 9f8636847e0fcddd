import type { DrSessionDto, DrStage } from '#common/records/motion/dead-reckoning';
import {
  intermediateKeys,
  type RefineKey,
  refineKeys1,
  refineKeys2,
} from '#desktop/database/entities/motion/refine-keys';
import { LogUtil } from '#desktop/support/log.util';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { DrCalibrateService } from './dr-calibrate.service';
import { DrGenerateService } from './dr-generate.service';
import { DrRefineService } from './dr-refine.service';
import { DrStateService } from './dr-state.service';
import { runSteps } from './run-steps';

/** Both functions concern the current calibration. */
interface Step {
  isDue(): boolean;
  /** Absent for a step that announces its own. */
  stage?: DrStage;
  run(): Promise<void>;
}

const calibrate = (applies = () => true): Step => ({
  isDue: () => applies() && !DrStateService.calibration().cost,
  stage: 'calibrating',
  run: DrCalibrateService.do,
});

/** Each trial records one step, so their number tells which is next: for the first calibration, and for the others. */
const fixedTrial = (after: { first?: number; others?: number }, run: Step['run']): Step => ({
  isDue: () => DrStateService.refineSteps().length === (DrStateService.isFirst() ? after.first : after.others),
  stage: 'refining',
  run,
});

const generate = (applies = () => true): Step => ({
  isDue: () => applies() && DrGenerateService.isIncomplete(),
  run: DrGenerateService.generate,
});

const round = (keys: readonly RefineKey[]): Step => ({
  isDue: () => DrRefineService.nextStep(keys) !== undefined,
  stage: 'refining',
  run: () => DrRefineService.round(keys),
});

const intermediate = (key: string): Step => ({
  isDue: () => DrRefineService.timesTried(key) === 1,
  stage: 'refining',
  run: () => DrRefineService.intermediateStep(key),
});

/** By priority. The first calibration goes ahead, because the others start from the settings that it has found. */
const steps = (): Step[] => [
  calibrate(DrStateService.isFirst),
  fixedTrial({ first: 0 }, DrCalibrateService.powerCycleTrial),
  fixedTrial({ first: 1 }, DrCalibrateService.minVedbaTrial),
  fixedTrial({ first: 2 }, DrCalibrateService.rollTrial),
  fixedTrial({ first: 3 }, DrCalibrateService.velocitorTrial),
  calibrate(),
  fixedTrial({ others: 0 }, DrCalibrateService.powerCycleTrial),
  fixedTrial({ others: 1 }, DrCalibrateService.minVedbaTrial),
  fixedTrial({ first: 4, others: 2 }, DrCalibrateService.localTrial),
  fixedTrial({ first: 5, others: 3 }, DrCalibrateService.settleAttitude),
  // The others get paths to look at while they wait for their turn.
  generate(() => !DrStateService.isFirst() && !DrRefineService.hasStartedRound1()),
  round(refineKeys1),
  ...intermediateKeys.map(intermediate),
  generate(() => DrRefineService.isDoneRound1() && !DrRefineService.hasStartedRound2()),
  round(refineKeys2),
  { isDue: DrRefineService.shouldRecalibrate, stage: 'refining', run: DrRefineService.recalibrate },
  generate(),
];

/** Does all the work that a session needs. Steps are chosen by what is stored, so a run goes on where another stopped. */
export class DrWorkService {
  /** The outcome reaches the pages as the final status. */
  static async do(session: DrSessionDto): Promise<void> {
    LogUtil.dr(`drWork start: collar ${session.collarId}`);
    await runSteps('drWork', session, DrWorkService.next);
    LogUtil.dr(`drWork finished. isDone: ${DrStateService.isDone}`);
    DrStateService.send('ready');
  }

  static cancel(): void {
    LogUtil.dr('drWork cancel');
    DeadReckoningEndpoint.cancel();
  }

  /** Performs the first step that is due for some calibration, on the earliest such calibration. */
  static async next(): Promise<void> {
    const step = steps().find(({ isDue }) => DrStateService.find(isDue));
    DrStateService.isDone = !step;
    if (!step) return;
    if (step.stage) DrStateService.send(step.stage);
    await step.run();
  }
}

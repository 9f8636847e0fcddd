import { ErrorEnum } from '#common/error.enum';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { DeadReckoningEndpoint } from '../../library/dead-reckoning.endpoint';
import { DrStateService } from './dr-state.service';

/** Repeats `next` until the work is done, cancelled or a step fails. It fails itself only when the run cannot start. */
export async function runSteps(name: string, session: DrSessionDto, next: () => Promise<void>): Promise<void> {
  if (!DrStateService.isReady()) {
    LogUtil.dr(`${name} not ready`);
    throw ErrorEnum.DEAD_RECKONING_BLOCKED;
  }
  await DrStateService.set(session);
  while (DrStateService.shouldContinue()) {
    const step = next().catch((failure: unknown) => {
      LogUtil.dr(`${name} error: ${CatchUtil.errorMessage(failure)}`);
      return DrStateService.findRecordings(failure);
    });
    await step.catch(DrStateService.setError);
  }
  DeadReckoningEndpoint.clearCache();
}

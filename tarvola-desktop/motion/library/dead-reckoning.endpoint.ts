import { CancelUtil } from './foundation/cancel.util';
import { LogUtil, type Logger } from './foundation/log.util';
import { RunThread } from './thread/run.thread';

/** The shell's way into the library for calibration, dead reckoning and the control of a run. */
export class DeadReckoningEndpoint {
  /** Stops the run at its next step on this thread; jobs in workers finish. */
  static cancel(): void {
    CancelUtil.isCanceling = true;
  }

  static isCanceling(): boolean {
    return CancelUtil.isCanceling;
  }

  static resetCancel(): void {
    CancelUtil.isCanceling = false;
  }

  /** Jobs in flight fail at once. The next job starts fresh workers. */
  static terminateWorkers(): Promise<void> {
    return RunThread.terminateAll();
  }

  static setLogger(logger: Logger): void {
    LogUtil.setLogger(logger);
  }
}

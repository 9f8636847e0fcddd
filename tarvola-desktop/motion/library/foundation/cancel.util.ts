import { isMainThread } from 'node:worker_threads';
import { ErrorEnum } from './enums';

export class CancelUtil {
  static isCanceling = false;

  /** Only the main thread stops for a cancel; a job that a worker has begun runs to its end. */
  static check(): void {
    if (CancelUtil.isCanceling && isMainThread) throw ErrorEnum.CANCEL;
  }
}

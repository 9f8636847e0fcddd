/*
 * Passes log lines to the parent port when there is one, otherwise to the logger that was set, and
 * suppresses quick repeats.
 */
import { parentPort } from 'node:worker_threads';
import { ErrorEnum } from './enums';

export type Logger = (message: string, sendToPages?: boolean, type?: string) => void;

/** The library's own log. A worker's lines travel to the thread that owns it. */
export class LogUtil {
  static readonly duplicateTimeout = 1500;
  private static logger?: Logger;
  private static last?: { message: string; time: number };

  static setLogger(logger: Logger | undefined): void {
    LogUtil.logger = logger;
  }

  static do(message: string, sendToPages?: boolean, type?: string): void {
    const time = Date.now();
    const { last } = LogUtil;
    // A dropped repeat leaves `last` untouched, so a message sent once a second gets through every
    // other time.
    if (last?.message === message && time - last.time < LogUtil.duplicateTimeout) return;

    // `sendToPages` and `type` do not travel with a worker's line.
    if (parentPort) parentPort.postMessage(`${ErrorEnum.THREAD_LOG}: ${message}`);
    else LogUtil.logger?.(message, sendToPages, type);
    LogUtil.last = { message, time };
  }
}

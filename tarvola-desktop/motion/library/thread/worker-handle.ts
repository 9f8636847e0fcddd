import type { Worker } from 'node:worker_threads';
import { ErrorEnum } from '../foundation/enums';
import { LogUtil } from '../foundation/log.util';

interface Pending {
  resolve(reply: unknown): void;
  reject(failure: string): void;
  timer?: NodeJS.Timeout;
}

export const threadError = (detail: unknown): string =>
  `${ErrorEnum.THREAD}: ${detail instanceof Error ? detail.message : String(detail)}`;

/** One worker thread, asked one thing at a time. After any failure it is ended and never used again. */
export class WorkerHandle {
  busy = false;
  /** Why the worker is gone. */
  failure?: string;
  private pending?: Pending;

  constructor(private readonly worker: Worker) {
    worker.on('message', (message) => this.receive(message));
    worker.on('messageerror', (error) => this.fail(threadError(error)));
    worker.on('error', (error) => this.fail(threadError(error)));
    worker.on('exit', (code) => this.fail(threadError(`worker stopped with exit code ${code}`)));
    // Only a worker that owes an answer keeps the process alive.
    worker.unref();
  }

  get isAnswering(): boolean {
    return this.pending !== undefined;
  }

  /** Sends a message that is not answered. */
  post(message: unknown): void {
    if (this.failure) return;
    try {
      this.worker.postMessage(message);
    } catch (error) {
      this.fail(threadError(error));
    }
  }

  ask<Reply>(message: unknown, timeoutInSecs?: number): Promise<Reply> {
    if (this.failure) return Promise.reject(this.failure);
    return new Promise<Reply>((resolve, reject) => {
      const timeOut = () => this.fail(`${ErrorEnum.THREAD} ${ErrorEnum.THREAD_TIMEOUT}`);
      const timer = timeoutInSecs ? setTimeout(timeOut, timeoutInSecs * 1000) : undefined;
      this.pending = { resolve, reject, timer };
      this.worker.ref();
      this.post(message);
    });
  }

  /** Fails the job in flight at once; completes when the thread has stopped. */
  async terminate(): Promise<void> {
    this.failure ??= threadError('worker terminated');
    this.takePending()?.reject(this.failure);
    await this.worker.terminate();
  }

  private receive(message: unknown): void {
    if (this.failure) return;
    const text = typeof message === 'string' ? message : '';
    if (text.startsWith(ErrorEnum.THREAD_LOG)) {
      LogUtil.do(text);
    } else if (text.startsWith(ErrorEnum.THREAD)) {
      this.fail(text);
    } else {
      this.worker.unref();
      this.takePending()?.resolve(message);
    }
  }

  /** The job fails once the thread has stopped, so that its caller finds the job's file closed. */
  private fail(failure: string): void {
    if (this.failure) return;
    this.failure = failure;
    const pending = this.takePending();
    void this.worker.terminate().then(() => pending?.reject(failure));
  }

  private takePending(): Pending | undefined {
    const { pending } = this;
    this.pending = undefined;
    clearTimeout(pending?.timer);
    return pending;
  }
}

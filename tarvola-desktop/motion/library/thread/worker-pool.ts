import type { Worker } from 'node:worker_threads';
import { CLEAR } from './job-records';
import { threadError, WorkerHandle } from './worker-handle';

/** One for each slot of the attitude search. */
const ATTITUDE_WORKERS = 9;

/** A step whose `optimize` is absent has yet to be evaluated; null marks an invalid window. */
export interface AttitudeStep {
  optimize?: object | null;
}

/** The workers of one thread. The pool grows to the number of jobs in flight and keeps idle workers. */
export class WorkerPool {
  private pooled: WorkerHandle[] = [];
  private attitudeWorker: WorkerHandle[] = [];
  private parentWorker?: WorkerHandle;
  private exitHooked = false;

  constructor(private readonly startWorker: () => Worker) {}

  /** In creation order, less those that have failed. */
  get workers(): readonly WorkerHandle[] {
    return this.pooled.filter((worker) => !worker.failure);
  }

  /** A parent job runs on a worker of its own, which keeps the workers that it starts. One at a time. */
  async do<Reply>(job: object, timeoutInSecs = 300, isParent = false): Promise<Reply> {
    const worker = isParent ? this.parent() : this.acquire();
    try {
      return await worker.ask<Reply>(job, timeoutInSecs);
    } finally {
      worker.busy = false;
    }
  }

  attitudeStart(setUp: object): void {
    this.attitudeStop();
    for (let slot = 0; slot < ATTITUDE_WORKERS; slot++) {
      this.attitudeWorker.push(this.acquire());
      this.attitudeWorker[slot].post(setUp);
    }
  }

  /** One exchange. A step that is already known stands as its own reply; any failure ends the search. */
  async attitude<Step extends AttitudeStep>(steps: Step[]): Promise<Step[]> {
    const evaluate = async (step: Step, slot: number) => {
      if (step.optimize !== undefined) return step;
      const worker = this.attitudeWorker.at(slot);
      if (!worker) throw threadError('the attitude search has no workers');
      return worker.ask<Step>(step);
    };
    try {
      return await Promise.all(steps.map(evaluate));
    } catch (failure) {
      this.attitudeStop();
      throw failure;
    }
  }

  attitudeStop(): void {
    for (const worker of this.attitudeWorker.splice(0)) {
      // The late answer to an abandoned step would be taken for the reply to the worker's next job.
      if (worker.isAnswering) void worker.terminate();
      worker.post(CLEAR);
      worker.busy = false;
    }
  }

  /** A busy worker, when included, clears after its current job. */
  clearWorkersMemory(includeBusy = false): void {
    for (const worker of this.workers) {
      if (includeBusy || !worker.busy) worker.post(CLEAR);
    }
  }

  async terminateAll(): Promise<void> {
    const all = [...this.pooled, this.parentWorker];
    this.pooled = [];
    this.attitudeWorker = [];
    this.parentWorker = undefined;
    await Promise.all(all.map(async (worker) => worker?.terminate()));
  }

  /** The first idle one, so that the jobs of repeated passes land on the workers that hold their caches. */
  private acquire(): WorkerHandle {
    let worker = this.workers.find(({ busy }) => !busy);
    if (!worker) {
      worker = this.create();
      this.pooled = [...this.workers, worker];
    }
    worker.busy = true;
    return worker;
  }

  private parent(): WorkerHandle {
    if (!this.parentWorker || this.parentWorker.failure) this.parentWorker = this.create();
    return this.parentWorker;
  }

  private create(): WorkerHandle {
    if (!this.exitHooked) process.once('exit', () => void this.terminateAll());
    this.exitHooked = true;
    try {
      return new WorkerHandle(this.startWorker());
    } catch (error) {
      throw threadError(error);
    }
  }
}

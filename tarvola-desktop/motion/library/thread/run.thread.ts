import type { MotionDataResponse } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import type { ThreadTypeEnum } from '../foundation/enums';
import type { CalibrationJob, MotionJob, SessionJob } from './job-records';
import type { JobOf, JobType, ReplyOf } from './jobs';
import { startWorker } from './start-worker';
import { WorkerPool, type AttitudeStep } from './worker-pool';

type Job<Type extends JobType> = JobOf<Type> & { type: Type };

const pool = new WorkerPool(startWorker);

/** Runs jobs on this thread's own workers. Every failure is thrown as a text that begins with "thread error". */
export class RunThread {
  static do<Type extends JobType>(job: Job<Type>, timeoutInSecs?: number, isParent?: boolean): Promise<ReplyOf<Type>> {
    return pool.do(job, timeoutInSecs, isParent);
  }

  /** Starts all jobs at once and answers in job order. The first failure is thrown; the other jobs run on. */
  static all<Type extends JobType>(jobs: Job<Type>[], timeoutInSecs?: number): Promise<ReplyOf<Type>[]> {
    return Promise.all(jobs.map((job) => RunThread.do<Type>(job, timeoutInSecs)));
  }

  static session(jobs: SessionJob[]): Promise<MotionSessionDto[][]> {
    return RunThread.all(jobs, 120);
  }

  static async motion(jobs: MotionJob[]): Promise<MotionDataResponse[]> {
    const replies = await RunThread.all(jobs, 30);
    return replies.filter((reply) => reply !== undefined);
  }

  static attitudeStart(job: CalibrationJob<typeof ThreadTypeEnum.ATTITUDE>): void {
    pool.attitudeStart(job);
  }

  static attitude<Step extends AttitudeStep>(steps: Step[]): Promise<Step[]> {
    return pool.attitude(steps);
  }

  static attitudeStop(): void {
    pool.attitudeStop();
  }

  static clearWorkersMemory(includeBusy = false): void {
    pool.clearWorkersMemory(includeBusy);
  }

  static terminateAll(): Promise<void> {
    return pool.terminateAll();
  }
}

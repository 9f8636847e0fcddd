import { MotionService } from '../requests/motion.service';
import { SessionImportService } from '../sessions/session-import.service';
import { jobKind } from './job-kind';
import type { MotionJob, SessionJob } from './job-records';
import { SetThread } from './set.thread';

/** Everything that a worker can do, by job type. A row also gives `RunThread` the types of its job and reply. */
export const jobs = {
  SESSION: jobKind({
    run(job: SessionJob) {
      SetThread.session(job);
      return SessionImportService.do(job.bin, { start: job.startSector, end: job.endSector });
    },
  }),
  MOTION: jobKind({
    run: (job: MotionJob) => MotionService.do(job.request),
    transfer: (response) => MotionService.transferList(response),
  }),
};

export type JobType = keyof typeof jobs;
export type JobOf<Type extends JobType> = Parameters<(typeof jobs)[Type]['run']>[0];
export type ReplyOf<Type extends JobType> = Awaited<ReturnType<(typeof jobs)[Type]['run']>>;

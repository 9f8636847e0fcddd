/*
 * Maps each job type to the work a worker does for it. Apart from `MOTION`, a row first lets
 * `SetThread` put the job's settings or state into the worker's copy of the library, because the
 * services read them from there and not from arguments. The reply is then copied to the owner or,
 * where a row has `transfer`, its memory is handed over. `ATTITUDE` differs: its job only sets up,
 * and the steps that follow are answered.
 */
import { AttitudeChildService } from '../attitude/attitude-child.service';
import { AttitudeService } from '../attitude/attitude.service';
import type { OffsetRecord, SampleRecord } from '../calibration/calibration-result';
import { LoadService } from '../calibration/load.service';
import { LocalService } from '../calibration/local.service';
import { DeadReckoningService } from '../paths/dead-reckoning.service';
import type { CorrectedDrData } from '../paths/dr-data';
import { DrDataProcessService } from '../paths/dr-data-process.service';
import type { ChunkRecord } from '../process/chunk-records';
import { ProcessDrService } from '../process/process-dr.service';
import { ProcessImportService } from '../process/process-import.service';
import { MotionService } from '../requests/motion.service';
import { AccOffsetService } from '../sampling/acc-offset.service';
import { SampleService } from '../sampling/sample.service';
import { SessionImportService } from '../sessions/session-import.service';
import { jobKind } from './job-kind';
import type { AccOffsetJob, CalibrationJob, ChunkJob, LoadJob, MotionJob, SampleJob, SessionJob } from './job-records';
import { SetThread } from './set.thread';

/** Everything that a worker can do, by job type. A row also gives `RunThread` the types of its job and reply. */
export const jobs = {
  SESSION: jobKind({
    // The gaps have to be set before the scan that uses them.
    run(job: SessionJob) {
      SetThread.session(job);
      return SessionImportService.do(job.bin, { start: job.startSector, end: job.endSector });
    },
  }),
  MOTION: jobKind({
    run: (job: MotionJob) => MotionService.do(job.request),
    // Buffers that are handed over become unusable in this worker, so nothing here may read the
    // response after it is posted.
    transfer: (response) => MotionService.transferList(response),
  }),
  SAMPLE: jobKind({
    async run(job: SampleJob): Promise<SampleRecord | OffsetRecord[]> {
      SetThread.do(job);
      // Only absent splits lead to the whole record; an empty list gives an empty list.
      // `RunThread` tells the two kinds of reply apart by whether they are an array.
      return job.splits?.map((window) => SampleService.doSingle(...window)) ?? SampleService.do();
    },
  }),
  ACC_OFFSET: jobKind({
    run(job: AccOffsetJob) {
      SetThread.do(job);
      return AccOffsetService.doAll(job.splits, job.accOffsetConfig);
    },
  }),
  LOCAL: jobKind({
    run(job: CalibrationJob) {
      SetThread.do(job);
      return LocalService.do();
    },
  }),
  LOAD: jobKind({
    run(job: LoadJob) {
      SetThread.load(job);
      LoadService.do();
      // The result lies in the grid `job.load`, so the empty reply only reports that the work is
      // done.
      return {};
    },
    keepsMemory: true,
  }),
  ATTITUDE_PARENT: jobKind({
    // The owner starts this job with the `isParent` flag of `RunThread.do`.
    run(job: LoadJob) {
      SetThread.attitudeParent(job);
      return AttitudeService.do();
    },
  }),
  ATTITUDE: jobKind({ run: SetThread.attitude, step: AttitudeChildService.do }),
  DR: jobKind({
    run(job: CalibrationJob) {
      SetThread.do(job);
      return DeadReckoningService._do();
    },
    transfer: (record: CorrectedDrData) => DrDataProcessService.transferList(record),
  }),
  DR_RAW: jobKind({
    run(job: ChunkJob) {
      SetThread.do(job);
      // The chunk is read here in the worker, so the job carries only its two indexes.
      return ProcessDrService.computeChunk(ProcessImportService.readChunk(job.chunkIndex, job.chunkEndIndex));
    },
    transfer: (chunk: ChunkRecord) => ProcessDrService.transferList(chunk),
  }),
};

/**
 * Derived from the table, so a new row is known to `RunThread` without further declarations.
 */
export type JobType = keyof typeof jobs;
export type JobOf<Type extends JobType> = Parameters<(typeof jobs)[Type]['run']>[0];
/**
 * `Awaited` gives the same reply type for rows that answer directly and rows that return a
 * promise.
 */
export type ReplyOf<Type extends JobType> = Awaited<ReturnType<(typeof jobs)[Type]['run']>>;

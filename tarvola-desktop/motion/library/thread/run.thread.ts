import type { MotionDataResponse } from '#common/records/motion/motion-data';
import type { MotionSessionDto } from '#common/records/motion/motion-file';
import { AttitudeService } from '../attitude/attitude.service';
import type { OffsetRecord } from '../calibration/calibration-result';
import { CalibrationState } from '../calibration/calibration-state';
import { LoadService } from '../calibration/load.service';
import { LocalService } from '../calibration/local.service';
import { CalibrateConfig } from '../config/calibrate.config';
import { DeadReckoningConfig } from '../config/dead-reckoning.config';
import { ThreadTypeEnum } from '../foundation/enums';
import { DeadReckoningService } from '../paths/dead-reckoning.service';
import type { CorrectedDrData } from '../paths/dr-data';
import type { ChunkPlan, ChunkRecord } from '../process/chunk-records';
import { ProcessDrService } from '../process/process-dr.service';
import { ProcessImportService } from '../process/process-import.service';
import type { AccOffsetResult } from '../sampling/acc-offset.service';
import { SampleService } from '../sampling/sample.service';
import { GetThread } from './get.thread';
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

  static async sampleDo(): Promise<void> {
    const sample = await (CalibrateConfig.threads > 0 ? RunThread.do(GetThread.sampleDo(), 200) : SampleService.do());
    if (!Array.isArray(sample)) CalibrationState.current.sample = sample;
  }

  static async sample(jobs: Job<'SAMPLE'>[]): Promise<OffsetRecord[]> {
    const replies = await RunThread.all(jobs, 120);
    return replies.flatMap((reply) => (Array.isArray(reply) ? reply : reply.offsets));
  }

  static async accOffset(jobs: Job<'ACC_OFFSET'>[]): Promise<AccOffsetResult[]> {
    return (await RunThread.all(jobs, 120)).flat();
  }

  static async local(): Promise<void> {
    const replies = CalibrateConfig.threads > 0 ? await RunThread.all(GetThread.local(), 200) : [LocalService.do()];
    CalibrationState.current.locals = replies.flat();
  }

  /** The workers keep their chunks for the next zoom level, unless this pass is the final one. */
  static async load(isFinal = true): Promise<void> {
    if (!(CalibrateConfig.threads > 0)) return LoadService.do();
    await RunThread.all(GetThread.load(LoadService.result), 200);
    if (isFinal) RunThread.clearWorkersMemory(true);
  }

  static async attitudeParent(): Promise<void> {
    const search =
      CalibrateConfig.threads > 0
        ? RunThread.do(GetThread.attitudeParent(LoadService.result), 300, true)
        : AttitudeService.do();
    const fit = await search;
    Object.assign(CalibrationState.current, fit);
  }

  /** Reads the library's state only before it first waits. */
  static async deadReckoning(): Promise<CorrectedDrData[]> {
    if (!(DeadReckoningConfig.threads > 0)) return [DeadReckoningService._do()];
    return RunThread.all(GetThread.deadReckoning(DeadReckoningConfig), 300);
  }

  /** Reads the library's state only before it first waits. */
  static async drChunks(chunks: ChunkPlan[]): Promise<ChunkRecord[]> {
    const { threads } = DeadReckoningConfig;
    if (!(threads > 0)) {
      return chunks.map(({ index, endIndex }) =>
        ProcessDrService.computeChunk(ProcessImportService.readChunk(index, endIndex)),
      );
    }
    // Later jobs are posted when the live settings may be another request's. A chunk needs no fixes.
    const job = structuredClone({ ...GetThread.do(ThreadTypeEnum.DR_RAW, DeadReckoningConfig), positions: [] });
    const waiting = [...chunks.entries()];
    const records: ChunkRecord[] = [];
    // A month has hundreds of chunks, and the pool would start a worker for each.
    const work = async () => {
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        const [place, { index, endIndex }] = next;
        records[place] = await RunThread.do({ ...job, chunkIndex: index, chunkEndIndex: endIndex }, 300);
      }
    };
    await Promise.all(Array.from({ length: Math.ceil(threads) }, work)).finally(() => waiting.splice(0));
    return records;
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

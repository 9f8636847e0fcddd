/** What a worker does with the jobs of one type. */
export interface JobKind<Job = unknown, Reply = unknown, Step = unknown> {
  run(job: Job): Reply | Promise<Reply>;
  /** The memory of the reply that is handed over in place of a copy. */
  transfer?(reply: Reply): ArrayBuffer[];
  /** The worker keeps its state for later jobs, until it is told to clear. */
  keepsMemory?: boolean;
  /** Makes the job a set-up only: it gets no reply, and this answers the records without a type that follow it. */
  step?(record: Step): Step | Promise<Step>;
}

export const jobKind = <Job, Reply, Step>(kind: JobKind<Job, Reply, Step>): JobKind<Job, Reply, Step> => kind;

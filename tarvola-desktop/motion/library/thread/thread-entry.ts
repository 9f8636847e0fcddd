/*
 * Receives messages from the owner, handles them strictly one after another and posts back replies
 * or failure texts. A message is the clear signal, a job with a type, or a step without one, which
 * goes to the job kept in `SetThread.data`. A job either sets up for steps and stays current, or
 * is answered and then cleared unless its kind keeps memory.
 */
import type { MessagePort } from 'node:worker_threads';
import { ErrorEnum } from '../foundation/enums';
import type { JobKind } from './job-kind';
import { CLEAR } from './job-records';
import { SetThread } from './set.thread';

type Message = typeof CLEAR | { type?: string };

function failureText(error: unknown): string {
  // Thrown strings, such as the one in `runStep`, have no stack, so only their text is sent.
  const trace = error instanceof Error && error.stack ? `stack: ${error.stack}` : '';
  return `${ErrorEnum.THREAD}: ${String(error)} ${trace}`;
}

/** A worker's side of the exchange with the thread that owns it. */
export class ThreadEntry {
  constructor(
    private readonly port: MessagePort,
    private readonly kinds: Partial<Record<string, JobKind>>,
  ) {}

  listen(): void {
    // A job that waits for workers of its own must not have its state cleared by the next message.
    let queue = Promise.resolve();
    this.port.on('message', (message: Message) => {
      // `handle` turns a failure into a message, so the chain goes on with the next one.
      queue = queue.then(() => this.handle(message));
    });
  }

  private async handle(message: Message): Promise<void> {
    try {
      if (message === CLEAR) SetThread.clearWorkerMemory();
      else if (message.type) await this.runJob({ ...message, type: message.type });
      else await this.runStep(message);
    } catch (error) {
      // A failed job or step leaves no half-built state behind, even for kinds that keep memory.
      SetThread.clearWorkerMemory();
      this.port.postMessage(failureText(error));
    }
  }

  private async runJob(job: { type: string }): Promise<void> {
    SetThread.data = job;
    const kind = this.kinds[job.type];
    const reply = await kind?.run(job);
    // The state and the current job stay in place for the steps.
    if (kind?.step) return;
    if (kind) this.port.postMessage(reply, kind.transfer?.(reply));
    // Clearing comes after posting, since the reply has been copied or handed over by then.
    if (!kind?.keepsMemory) SetThread.clearWorkerMemory();
  }

  private async runStep(record: object): Promise<void> {
    const kind = SetThread.data && this.kinds[SetThread.data.type];
    if (!kind?.step) throw 'no job is waiting for steps';
    this.port.postMessage(await kind.step(record));
  }
}

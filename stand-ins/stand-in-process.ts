import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import type { Control } from './control/control';
import { steer } from './control/steer';
import type { StandInOptions } from './stand-ins';

function nextMessage(child: ChildProcess): Promise<string> {
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error('The stand-ins have ended.'));
    child.once('exit', fail).once('message', (message) => {
      child.off('exit', fail);
      resolve(String(message));
    });
  });
}

/** The stand-ins in a process of their own, which ends with this one at the latest. */
export class StandInProcess {
  private constructor(
    private readonly child: ChildProcess,
    readonly url: string,
  ) {}

  static async start(options: StandInOptions = {}): Promise<StandInProcess> {
    const { project = 'small', folder, port = 0, recordRequests = true } = options;
    const flags = [`--project=${project}`, `--port=${port}`, recordRequests ? '--record' : '--no-record'];
    if (folder) flags.push(`--folder=${folder}`);
    const child = fork(join(import.meta.dirname, 'main.ts'), flags, {
      execArgv: ['--import', 'tsx'],
      cwd: join(import.meta.dirname, '..'),
      // A terminal's Ctrl+C and its end reach all that was started from it, but who is ending may still need the cloud.
      detached: true,
    });
    return new StandInProcess(child, await nextMessage(child));
  }

  steer<Action extends keyof Control>(action: Action, ...argument: Parameters<Control[Action]>) {
    return steer(this.url, action, ...argument);
  }

  /** Closes the port, for steering too, until `resume`. */
  pause(): Promise<void> {
    return this.order('pause');
  }

  resume(): Promise<void> {
    return this.order('resume');
  }

  /** Keeps the process from taking connections, which its system still lets queue up. */
  freeze(): void {
    this.child.kill('SIGSTOP');
  }

  thaw(): void {
    this.child.kill('SIGCONT');
  }

  async stop(): Promise<void> {
    this.thaw();
    if (this.child.kill()) await once(this.child, 'exit');
  }

  private async order(order: 'pause' | 'resume'): Promise<void> {
    this.child.send(order);
    await nextMessage(this.child);
  }
}

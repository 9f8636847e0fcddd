import { fork } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import { shellFolder } from '../build/paths';

/** Whichever comes, the last one with the end of the terminal, the shell has work to finish, and may need the stand-ins for it. */
const stopSignals = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const;

/** Runs a main script until it ends without asking to be relaunched, and answers its exit code. */
export async function runShell(script: string, environment: Record<string, string> = {}): Promise<number> {
  for (;;) {
    let shouldRelaunch = false;
    const shell = fork(join(shellFolder, script), {
      execArgv: ['--enable-source-maps'],
      env: { ...process.env, ...environment },
    }).on('message', (message) => (shouldRelaunch ||= message === 'relaunch'));
    const stop = () => shell.kill();
    for (const signal of stopSignals) process.on(signal, stop);
    const [exitCode] = await once(shell, 'close');
    for (const signal of stopSignals) process.off(signal, stop);
    if (!shouldRelaunch) return exitCode ?? 1;
  }
}

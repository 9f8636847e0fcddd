/*
 * Runs a program without a shell and gives its exit code and output as a promise.
 */
import { execFile } from 'node:child_process';
import type { CommandOptions, CommandResult, Commands } from '../interfaces/system';

const maxOutputBytes = 64 * 1024 * 1024;

export class ProcessCommands implements Commands {
  run(program: string, args: string[], { environment, timeoutMs }: CommandOptions = {}): Promise<CommandResult> {
    const options = {
      env: { ...process.env, ...environment },
      timeout: timeoutMs,
      maxBuffer: maxOutputBytes,
      windowsHide: true,
    };
    return new Promise((resolve, reject) => {
      execFile(program, args, options, (error, stdout, stderr) => {
        // The code is a number when the program itself exited, a string such as ENOENT when it
        // could not start, and null after a kill on timeout.
        const exitCode = error ? error.code : 0;
        if (typeof exitCode === 'number') resolve({ exitCode, stdout, stderr });
        else reject(error);
      });
    });
  }
}

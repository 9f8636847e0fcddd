/*
 * Starts from child processes and tells when they have ended, what they print first and which ones
 * on the system mention a text. `stopProcess` ends a child gently, then by force, while `waitFor`
 * is the polling loop for conditions that send no event. Process lookup reads `/proc`, so it needs
 * Linux.
 */
import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { setTimeout as delay } from 'node:timers/promises';
import { WAIT_LIMIT } from '#common/testing/limits';

/**
 * A child killed by a signal keeps a null `exitCode`, so both fields have to be looked at.
 */
export const hasEnded = (child: ChildProcess) => child.exitCode !== null || child.signalCode !== null;

export async function stopProcess(child: ChildProcess, signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
  if (hasEnded(child)) return;
  // Listening starts before the signal is sent, so that the exit cannot slip by unheard.
  const ended = once(child, 'exit');
  const impatience = setTimeout(() => child.kill('SIGKILL'), 15_000);
  child.kill(signal);
  await ended;
  clearTimeout(impatience);
}

export async function firstLine(child: ChildProcess): Promise<string> {
  if (child.stdout) {
    for await (const line of createInterface(child.stdout)) return line;
  }
  throw new Error(`${child.spawnfile} ended without a word`);
}

/** The ids of the processes whose command line, or environment, holds the text. */
export function processesMentioning(text: string, place: 'cmdline' | 'environ' = 'cmdline'): string[] {
  return readdirSync('/proc').filter((id) => {
    try {
      return /^\d+$/.test(id) && readFileSync(`/proc/${id}/${place}`, 'utf8').includes(text);
    } catch {
      // A process may vanish between the listing and the reading, or deny access; either counts as
      // no match.
      return false;
    }
  });
}

/** Asks again and again until the answer is truthy. */
export async function waitFor<Value>(
  what: string,
  ask: () => Value | undefined | false | Promise<Value | undefined | false>,
  timeoutMs = WAIT_LIMIT,
): Promise<Value> {
  const deadline = Date.now() + timeoutMs;
  for (;;) {
    const answer = await ask();
    if (answer) return answer;
    // The deadline is checked after asking, so even a timeout of 0 asks once.
    if (Date.now() > deadline) throw new Error(`Gave up waiting for ${what}`);
    await delay(50);
  }
}

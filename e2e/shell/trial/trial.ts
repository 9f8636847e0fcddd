/*
 * Connects a test to the trial shell through the message channel of its child process, and gives
 * the shell's operations a typed call.
 */
import type { Page } from '@playwright/test';
import { Peer } from '#desktop/platform/channel/peer';
import type { Shell } from '../../support/shell';
import type { operations } from './operations';

/**
 * The import is for types only, so calls are checked against the operations without loading their
 * code into the test.
 */
type Operations = typeof operations;

export interface Trial {
  shell: Shell;
  page: Page;
  call<Name extends keyof Operations>(
    name: Name,
    ...args: Parameters<Operations[Name]>
  ): Promise<Awaited<ReturnType<Operations[Name]>>>;
}

export const trialOptions = { script: 'trial.js' };

/** The trial shell answers once its main window is there. */
export function callerOf(shell: Shell): Trial['call'] {
  const peer = new Peer(console.error);
  const transmit = (bytes: Uint8Array) => void shell.process.send(bytes);
  // Listening starts before connect, so that no early message is lost.
  shell.process.on('message', (bytes: Uint8Array) => peer.receive(bytes, transmit));
  peer.connect(transmit);
  return (name, ...args) => peer.invoke(name, ...args);
}

export async function connectTrial(shell: Shell): Promise<Trial> {
  return { shell, page: await shell.mainWindow(), call: callerOf(shell) };
}

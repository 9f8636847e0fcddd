/*
 * Starts the `thread` script, located relative to this module.
 */
import type { Worker } from 'node:worker_threads';
import { startBeside } from '#desktop/support/start-beside';

export function startWorker(): Worker {
  return startBeside(import.meta.url, 'thread');
}

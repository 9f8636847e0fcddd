// A worker with the real entry and jobs that go wrong on demand.
import { parentPort, threadId } from 'node:worker_threads';
import { LogUtil } from '../foundation/log.util';
import { jobKind } from '../thread/job-kind';
import { ThreadEntry } from '../thread/thread-entry';

const acts: Partial<Record<string, () => unknown>> = {
  log: () => LogUtil.do('working'),
  refuse: () => Promise.reject('import data error'),
  fault: () => JSON.parse('{'),
  // The throw comes from a later callback, outside the promise that `ThreadEntry` awaits, so its
  // catch never sees it and the job stays pending.
  crash: () => new Promise(() => setImmediate(() => JSON.parse('{'))),
  exit: () => process.exit(3),
  hang: () => new Promise(() => {}),
};

async function perform({ act = '' }: { act?: string }) {
  // An act without an entry does nothing, and the job simply answers with the worker's thread id.
  await acts[act]?.();
  return { optimize: { threadId } };
}

const kinds = { ACT: jobKind({ run: perform }), SEARCH: { run: perform, step: perform } };

if (parentPort) new ThreadEntry(parentPort, kinds).listen();

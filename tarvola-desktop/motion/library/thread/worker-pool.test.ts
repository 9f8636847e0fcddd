/*
 * Runs jobs on real worker threads and checks that the pool reuses idle workers, replaces failed
 * ones and frees those of an attitude search. One pool serves the whole run and is emptied after
 * each test, so a test starts without workers. Replies are compared to tell workers apart: equal
 * replies stand for the same worker, different ones for another.
 */
import { afterEach, expect, test } from 'vitest';
import { startSourceWorker } from '#desktop/support/start-beside';
import { LogUtil } from '../foundation/log.util';
import { WorkerPool, type AttitudeStep } from './worker-pool';

const pool = new WorkerPool(() => startSourceWorker(new URL('../testing/unruly-worker.ts', import.meta.url)));
const run = (act?: string, timeout?: number, isParent?: boolean) => pool.do({ type: 'ACT', act }, timeout, isParent);
/**
 * Nine steps for the nine slots: the given one for slot 0, then eight whose undefined `optimize`
 * makes the pool ask a worker.
 */
const steps = (first: AttitudeStep & { act?: string }, act?: string) => [
  first,
  ...Array.from({ length: 8 }, () => ({ act, optimize: undefined })),
];

afterEach(() => pool.terminateAll());

test('a worker is reused, and its log lines reach the owner', async () => {
  const lines: string[] = [];
  LogUtil.setLogger((message) => lines.push(message));
  expect(await run('log')).toEqual(await run());
  expect(lines).toEqual(['thread log: working']);
});

test.each([
  { act: 'refuse', failure: /^thread error: import data error $/ },
  { act: 'fault', failure: /^thread error: SyntaxError: .* stack: / },
  { act: 'crash', failure: /^thread error: .*JSON/ },
  { act: 'exit', failure: /^thread error: .*exit code 3/ },
  { act: 'hang', timeout: 0.2, failure: /^thread error thread timeout$/ },
])('$act fails only its own job, and the next gets a fresh worker', async ({ act, timeout, failure }) => {
  const before = await run();
  // Both jobs start in the same tick, so the failing one takes the idle worker that gave `before`.
  // The other needs a second worker, which the last run then finds idle.
  const [failed, other] = await Promise.allSettled([run(act, timeout), run()]);
  expect(failed).toMatchObject({ reason: expect.stringMatching(failure) });
  expect(other.status).toBe('fulfilled');
  expect(await run()).not.toEqual(before);
});

test('terminating fails the jobs in flight at once, the parent job too', async () => {
  const jobs = Promise.allSettled([run('hang'), run('hang', 300, true)]);
  await pool.terminateAll();
  const failed = { reason: 'thread error: worker terminated' };
  expect(await jobs).toMatchObject([failed, failed]);
  await expect(run(undefined, 300, true)).resolves.toBeDefined();
  // The parent job's worker is held outside this list, so the count is zero although it has just
  // answered.
  expect(pool.workers).toHaveLength(0);
});

test('an exchange asks only for the steps that are not known', async () => {
  pool.attitudeStart({ type: 'SEARCH' });
  const [known, ...evaluated] = await pool.attitude<AttitudeStep>(steps({ optimize: null }));
  expect(known).toEqual({ optimize: null });
  expect(new Set(evaluated.map((step) => JSON.stringify(step))).size).toBe(8);
  pool.attitudeStop();
  expect(pool.workers.filter((worker) => !worker.busy)).toHaveLength(9);
});

test.each([
  { setUp: undefined, step: 'refuse' },
  { setUp: undefined, step: 'exit' },
  { setUp: 'fault', step: undefined },
])('a failure of set-up $setUp or step $step ends the search and frees its workers', async ({ setUp, step }) => {
  pool.attitudeStart({ type: 'SEARCH', act: setUp });
  // Slots 1 to 8 hang and are asked without a timeout, so only slot 0 or the set-up can bring the
  // rejection.
  await expect(pool.attitude<AttitudeStep>(steps({ act: step }, 'hang'))).rejects.toMatch(/^thread error: /);
  expect(pool.workers.filter((worker) => worker.busy)).toEqual([]);
  await expect(run()).resolves.toBeDefined();
});

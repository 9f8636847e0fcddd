/*
 * Runs a fixed set of interruptions, one test for each entry of `trials`. All start from the
 * folders that `prepare` makes once, so they must be made before the first trial and removed after
 * the last.
 */
import { expect, test } from '@playwright/test';
import { prepare, type Prepared } from './prepare';
import { runTrial, type Trial } from './trial';

// One worker runs them all, so that the folders are prepared once. `npm run test:interruptions` tries many more.
test.describe.configure({ mode: 'default' });

let prepared: Prepared;
test.beforeAll(async () => void (prepared = await prepare()));
// Nothing is assigned if the preparation failed, hence the optional call.
test.afterAll(() => prepared?.remove());

/**
 * The keys complete the sentence "nothing is lost by ..." and so become the test names.
 */
const trials: Record<string, Trial> = {
  'a kill before the devices of a first synchronisation have their parameters': {
    scenario: 'first synchronisation',
    kill: { from: 'UserInsertSync.parameterData', count: 1, delayMs: 0 },
  },
  'a kill between a migration step and its record': {
    scenario: 'migration',
    kill: { from: 'Running migrations', counting: 'insert into "migrations"', count: 9, delayMs: 0 },
  },
  "a kill after the first of a collar's positions are stored": {
    scenario: 'device download',
    kill: { from: 'PositionEntity downloaded', count: 1, delayMs: 0 },
  },
  'the end of the browser during a replay': {
    scenario: 'queue replay',
    kill: { victim: 'browser', from: 'UserUploadSync.share', count: 1, delayMs: 0 },
  },
  'the end of the terminal during a replay': {
    scenario: 'queue replay',
    kill: { victim: 'terminal', from: 'UserUploadSync.share', count: 1, delayMs: 0 },
  },
  'an outage that takes the answer to an animal made offline': {
    scenario: 'queue replay',
    cut: { method: 'POST', path: '^/user/animals(\\?|$)', times: 1, loseAnswer: true, outage: true },
  },
};

for (const [name, trial] of Object.entries(trials)) {
  test(`nothing is lost by ${name}`, async () => {
    // `isInside` must be true: an interruption that came after the work was over would show
    // nothing. A loss is expected to make `runTrial` itself reject.
    expect(await runTrial(prepared, trial)).toMatchObject({ isInside: true });
  });
}

/*
 * Runs the real service and snack bar on fake time and samples the page to see which messages
 * appear, in what order and for how long. `watch` advances the clock, so its calls within a test
 * follow on from one another. The expected seconds come from the durations in the service.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { find, screenProviders, texts } from '../testing/screen';
import { SnackbarService } from './snackbar.service';

let notices: SnackbarService;

beforeEach(() => {
  // The clock is faked before the service opens anything, so its timers and `Date.now()` move
  // together.
  vi.useFakeTimers();
  notices = TestBed.configureTestingModule({ providers: screenProviders }).inject(SnackbarService);
});
afterEach(() => void vi.useRealTimers());

/** What is on screen during each of the next half seconds, as [message, seconds]. */
async function watch(seconds: number): Promise<[string, number][]> {
  const seen = new Map<string, number>();
  for (let step = 0; step < seconds * 2; step++) {
    // Sampling in the middle of the half second keeps clear of the changes, which fall on its
    // edges.
    await vi.advanceTimersByTimeAsync(250);
    texts('.message').forEach((message) => seen.set(message, (seen.get(message) ?? 0) + 0.5));
    await vi.advanceTimersByTimeAsync(250);
  }
  return [...seen];
}

test('a burst is shown in turn for the shortened times, the sixth is dropped, and later ones get their full time', async () => {
  notices.error('first');
  notices.success('second');
  notices.info('third');
  notices.error('fourth');
  notices.success('fifth');
  notices.success('sixth');
  expect(await watch(30)).toEqual([
    ['first', 6.5],
    ['second', 3.5],
    ['third', 4],
    ['fourth', 6.5],
    ['fifth', 3.5],
  ]);

  notices.success('alone');
  expect(await watch(8)).toEqual([['alone', 5]]);
});

test('an error is shown however many notices wait, in place of the last that is none', async () => {
  // The first is shown, 2 to 5 wait and 6 is dropped. Errors 7 to 10 then push out 5, 4, 3 and 2
  // in turn; 11 joins as a fifth, since no success is left to remove.
  for (const id of [1, 2, 3, 4, 5, 6]) notices.success(`written ${id}`);
  for (const id of [7, 8, 9, 10, 11, 11]) notices.error(`failed ${id}`);
  notices.success('written 12');
  const shown = (await watch(50)).map(([message]) => message);
  expect(shown).toEqual(['written 1', 'failed 7', 'failed 8', 'failed 9', 'failed 10', 'failed 11']);
});

test('what waits already is not queued again', async () => {
  // The first is on screen and the second waits, as only the queue is searched for duplicates. The
  // other three are dropped, which leaves twice 6.5 seconds.
  for (let sorted = 0; sorted < 5; sorted++) notices.error('offline');
  expect(await watch(30)).toEqual([['offline', 13]]);
});

test('a notice that is past its queue time gives way at once', async () => {
  notices.error('old');
  // After 8 of its 10 seconds the error is past its 6.5 in a queue.
  await watch(8);
  notices.info('new');
  expect(await watch(8)).toEqual([['new', 4]]);
});

test('a click closes a notice unless text is selected', async () => {
  notices.error('copy me');
  await watch(1);
  window.getSelection()?.selectAllChildren(find('.message'));
  find('.message').click();
  expect(await watch(1)).toHaveLength(1);

  window.getSelection()?.removeAllRanges();
  find('.message').click();
  expect(await watch(1)).toEqual([]);
});

/*
 * Each request is a subject that the test answers by hand, so it decides which load ends first.
 * One value passes through all three phases, and the indexes into `requests` run on from phase to
 * phase.
 */
import { Subject } from 'rxjs';
import { expect, test } from 'vitest';
import { reloadable } from './reloadable';

test('only the newest load counts, one that ran during a change is repeated, and a failed one leaves the value', () => {
  const requests: Subject<string>[] = [];
  const value = reloadable(() => {
    const request = new Subject<string>();
    requests.push(request);
    return request;
  }, 'nothing');

  const outcomes: string[] = [];
  value.load().subscribe((outcome) => outcomes.push(outcome));
  value.load();
  requests[1].next('second');
  // The second load has unsubscribed from this request, so its answer reaches neither the value
  // nor the outcome.
  requests[0].next('first');
  expect([value(), value.isLoading(), outcomes]).toEqual(['second', false, ['second']]);

  value.load();
  value.set('changed');
  requests[2].next('asked for before the change');
  expect([value(), value.isLoading()]).toEqual(['changed', true]);
  requests[3].next('changed, and more');
  expect([value(), value.isLoading()]).toEqual(['changed, and more', false]);

  value.load();
  requests[4].error(new Error('offline'));
  // Two loads, one load with its repeat, and the failed one make five: a failure starts no further
  // request.
  expect([value(), value.isLoading(), requests.length]).toEqual(['changed, and more', false, 5]);
});

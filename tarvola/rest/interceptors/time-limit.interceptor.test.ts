/*
 * Uses fake timers to check that an unanswered request is given up only after a stretch in which
 * no limited request received anything. Four requests start together, and one answer midway gives
 * the waiting one more time.
 */
import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { TimeoutError } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { timeLimitInterceptor } from './time-limit.interceptor';

// The fake clock has to be in place before a request starts its timer.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a request ends once nothing has arrived for a while, unless it is about events or sends files', () => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([timeLimitInterceptor])), provideHttpClientTesting()],
  });
  const cloud = TestBed.inject(HttpTestingController);
  const failures: unknown[] = [];
  for (const path of ['/web/animals', '/user/account', '/web/events/gps/get-data']) {
    TestBed.inject(HttpClient)
      .get(path)
      .subscribe({ error: (error) => failures.push(error) });
  }
  TestBed.inject(HttpClient).post('/user/report-issue', new FormData()).subscribe();
  vi.advanceTimersByTime(30_000);
  // This answer arrives at 30 seconds and restarts the limit of 40 for `/web/animals`. At 60
  // seconds only 30 have passed since then, so nothing has failed; the limit runs out at 70,
  // before the last check at 90.
  cloud.expectOne('/user/account').flush({});
  vi.advanceTimersByTime(30_000);
  expect(failures).toEqual([]);
  vi.advanceTimersByTime(30_000);
  expect(failures).toEqual([expect.any(TimeoutError)]);
  // Giving up also cancels the underlying request, rather than only telling the caller.
  expect(cloud.expectOne('/web/animals').cancelled).toBe(true);
  // One path is exempt by its address, the other by its `FormData` body.
  for (const path of ['/web/events/gps/get-data', '/user/report-issue']) {
    expect(cloud.expectOne(path).cancelled).toBe(false);
  }
});

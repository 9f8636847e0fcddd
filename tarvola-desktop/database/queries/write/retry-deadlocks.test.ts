import { expect, test, vi } from 'vitest';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { retryDeadlocks } from './retry-deadlocks';

useTestHome();

test.each([
  { code: '40P01', attempts: 4 },
  { code: '23505', attempts: 1 },
])('a statement that keeps failing with $code is sent $attempts time(s)', async ({ code, attempts }) => {
  const failure = Object.assign(new Error('failed'), { code });
  const statement = vi.fn().mockRejectedValue(failure);
  await expect(retryDeadlocks(statement)).rejects.toBe(failure);
  expect(statement).toHaveBeenCalledTimes(attempts);
});

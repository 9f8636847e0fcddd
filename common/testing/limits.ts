/**
 * How long a test waits for something to happen. A wait ends as soon as its condition holds, so this only says when all
 * hope is gone, on the busiest machine too. It holds for `expect.poll`, for Playwright's `expect` and for `eventually`;
 * `vi.waitFor` and `vi.waitUntil` know no setting, and would give up after a second.
 */
export const WAIT_LIMIT = 60_000;

/** The time for a whole test, or for a hook. */
export const TEST_LIMIT = 180_000;

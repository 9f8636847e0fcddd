import { setTimeout } from 'node:timers/promises';
import { LogUtil } from '#desktop/support/log.util';

const RETRIES = 3;
const WAIT_STEP = 200;

/** Two concurrent upserts can deadlock on PostgreSQL; the one that loses tries again. */
export async function retryDeadlocks<Result>(statement: () => Promise<Result>): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await statement();
    } catch (error) {
      if (attempt > RETRIES || !isDeadlock(error)) {
        throw error;
      }
      LogUtil.do('retrying deadlock on insert');
      await setTimeout(WAIT_STEP * attempt);
    }
  }
}

function isDeadlock(error: unknown): boolean {
  return (
    error instanceof Error &&
    (('code' in error && error.code === '40P01') || error.message.includes('deadlock detected'))
  );
}

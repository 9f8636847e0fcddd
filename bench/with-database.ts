import type { Database } from 'better-sqlite3';
import { sourceOf } from '#desktop/database/source/sources';
import { openTestDatabase } from '#desktop/database/testing/test-database';
import { createTestHome } from '#desktop/support/testing/test-home';

/** Runs `work` on a new SQLite database, and lends it the bare connection for the floor. */
export async function withDatabase<Result>(work: (native: Database) => Promise<Result>): Promise<Result> {
  const home = createTestHome();
  // The log goes to the console too, where it would stand between the result lines.
  const { log } = console;
  console.log = () => undefined;
  try {
    const close = await openTestDatabase(home);
    return await work(sourceOf().native!).finally(close);
  } finally {
    console.log = log;
    home.remove();
  }
}

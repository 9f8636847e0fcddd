/*
 * Starts a local share server and a test database, and registers the hooks that reset them around
 * each test. It has to be awaited before the tests that use them are defined.
 */
import { mkdirSync } from 'node:fs';
import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import { useDatabase } from '#desktop/database/testing/use-database';
import { TimeUtil } from '#desktop/support/time.util';
import { RecordingServer } from '#desktop/sync/testing/recording-server';
import { adminSettings } from '../admin-settings';

/** A share server that answers as the test tells it to, and is polled without pauses. */
export async function useShareServer() {
  const server = new RecordingServer();
  const home = useDatabase();
  adminSettings.shareServer.production = await server.start();
  beforeEach(() => {
    // Emptied in place, so references to the array stay valid.
    server.requests.length = 0;
    mkdirSync(home.config.db.motionBinPath, { recursive: true });
    vi.spyOn(TimeUtil, 'wait').mockResolvedValue(undefined);
  });
  // This also removes the spy on `wait`, which is therefore set again before each test.
  afterEach(() => void vi.restoreAllMocks());
  afterAll(() => server.stop());
  return { server, home };
}

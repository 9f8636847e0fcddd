/*
 * Before each test, starts one server for the API and one for signing in, and stops both
 * afterwards.
 */
import { beforeEach } from 'vitest';
import type { TestHome } from '#desktop/support/testing/test-home';
import { ApiService } from '../rest/api.service';
import { RecordingServer } from './recording-server';

export interface RecordingCloud {
  api: RecordingServer;
  auth: RecordingServer;
}

/** Points the cloud client at two fresh recording servers for every test, with short pauses and no token. */
export function useRecordingCloud(home: TestHome): RecordingCloud {
  // This object outlives the tests, but its servers are replaced before each one. Tests must read
  // them from it as they run; a server taken out earlier was never started.
  const cloud = { api: new RecordingServer(), auth: new RecordingServer() };
  beforeEach(async () => {
    cloud.api = new RecordingServer();
    cloud.auth = new RecordingServer();
    const [homePath, authPath] = await Promise.all([cloud.api.start(), cloud.auth.start()]);
    Object.assign(home.config.api, { homePath, authPath, retryTime: 5, checkIsRefreshingInterval: 5 });
    ApiService.set(home.config.api, home.config.app.version);
    return () => Promise.all([cloud.api.stop(), cloud.auth.stop()]);
  });
  return cloud;
}

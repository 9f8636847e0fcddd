import bcrypt from 'bcrypt';
import { beforeEach, vi } from 'vitest';
import { useFakeWindows } from '#desktop/platform/testing/fake-windows';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import type { TestHome } from '#desktop/support/testing/test-home';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import type { StandIns } from '#stand-ins/stand-ins';
import { AuthApi } from '../rest/auth.api';
import { ApiService } from '../rest/api.service';
import { SyncService } from '../sync.service';

/** Has the demo account signed in to the stand-in before each test, with nothing synchronised yet. */
export function useSynchronisation(home: TestHome, cloud: StandIns) {
  const windows = useFakeWindows();

  async function signIn(username: string): Promise<void> {
    Lib.userEmail = username;
    home.provider.loginDto = { username, password: DEMO_PASSWORD };
    ApiService.setToken(await AuthApi.login());
  }

  /** A run as the shell makes it; only the requests of this run are on record afterwards. */
  async function run(): Promise<void> {
    cloud.control.clearRequests();
    Lib.offline = false;
    await SyncService.do().catch((failure: unknown) => {
      CatchUtil.sync()(failure);
      throw failure;
    });
  }

  beforeEach(() => {
    // Every run stores a hash, which at its real cost would take a quarter of the time of these tests.
    vi.spyOn(bcrypt, 'hash').mockImplementation(async (password) => bcrypt.hashSync(password, 4));
    Object.assign(home.config.api, { homePath: cloud.url, authPath: cloud.url, retryTime: 1 });
    ApiService.set(home.config.api, '1.0.0');
    SyncService.set(home.config.sync);
    return signIn(DEMO_EMAIL);
  });

  return { windows, signIn, run };
}

import { existsSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { CryptService } from '#desktop/database/crypt.service';
import { LibService } from '#desktop/database/lib.service';
import { useDatabase } from '#desktop/database/testing/use-database';
import { Platform } from '#desktop/platform/platform';
import { FakeWindow } from '#desktop/platform/testing/fake-windows';
import type { AppConfig } from '#desktop/support/config/config';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { AuthApi } from '#desktop/sync/rest/auth.api';
import { useSynchronisation } from '#desktop/sync/testing/use-synchronisation';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { useStandIns } from '#stand-ins/testing/use-stand-ins';
import { AuthService } from '../auth/auth.service';
import { storeCredentials } from '../auth/stored-credentials';
import { DataService } from '../data/data.service';
import { WindowService } from '../windows/window.service';
import { AppService } from './app.service';
import { MiscService } from './misc.service';
import { isReachable } from './network-test';
import { fetchEndpoint } from '../bridges/fetch-endpoint';

const cloud = await useStandIns('empty');
const home = useDatabase();
const { windows } = useSynchronisation(home, cloud);
afterEach(() => void vi.restoreAllMocks());

/**
 * The whole result is compared with `toEqual`, so an additional field in a refused call's answer
 * fails the test too.
 */
const failure = (error: string) => ({ success: false, error });

describe('the login', () => {
  const credentials = { username: DEMO_EMAIL, password: 'demo', stayLoggedIn: true };
  // Worked out on each call, so it follows the SQLite path that the configuration holds at that
  // moment.
  const file = () => join(dirname(home.config.db.sqlitePath), 'credentials.enc');
  // `void` matters here: Vitest takes a function returned from `beforeEach` as a clean-up, and the
  // spy is itself a function that would then be called after the test.
  beforeEach(() => void vi.spyOn(WindowService, 'login').mockResolvedValue());

  test('stores the credentials only when asked to, and opens one window for a double click', async () => {
    // The second login passes a copy, so the two have to be recognised as the same by their values
    // and not by object identity.
    await Promise.all([AuthService.login(credentials), AuthService.login({ ...credentials })]);
    expect(WindowService.login).toHaveBeenCalledOnce();
    expect(await AuthService.loadCredentials()).toEqual(credentials);
    await AuthService.login({ ...credentials, stayLoggedIn: false });
    expect(existsSync(file())).toBe(false);
  });

  // The colleague asks to stay logged in while nothing can be stored securely. Once storage is
  // back, neither the colleague's credentials nor the first user's may turn up, or the next start
  // would sign in the wrong person.
  test("ends one user's stay when another signs in, also while the keychain is out of reach", async () => {
    await AuthService.login(credentials);
    home.provider.hasSecureStorage = false;
    home.provider.loginDto = { ...credentials, username: COLLEAGUE_EMAIL };
    await AuthService.login(home.provider.loginDto);
    home.provider.hasSecureStorage = true;
    expect(await AuthService.loadCredentials()).toBeUndefined();
  });

  test('a corrected password or another user takes the place of a login that has no answer yet', async () => {
    // Half a second without an answer keeps the former logins pending until the last one has
    // begun.
    cloud.control.addFault({ path: 'auth/login', delayMs: 500 });
    const former = [
      { ...credentials, username: COLLEAGUE_EMAIL },
      { ...credentials, password: 'wrong' },
    ];
    // The expectations are attached before the next `await`. Otherwise the former logins would
    // reject with no handler while the last one runs, and Vitest reports unhandled rejections as
    // errors.
    const replaced = former.map((login) => expect(AuthService.login(login)).rejects.toBe('logged out'));
    await AuthService.login(credentials);
    await Promise.all(replaced);
    expect(Lib.userEmail).toBe(DEMO_EMAIL);
    expect(Lib.offline).toBe(false);
    expect(WindowService.login).toHaveBeenCalledOnce();
  });

  test('deletes credentials that cannot be read', async () => {
    writeFileSync(file(), 'damaged');
    expect(await AuthService.loadCredentials()).toBeUndefined();
    expect(existsSync(file())).toBe(false);
  });

  test('fails online when the cloud is down and the user unknown, and goes on offline after a late failure', async () => {
    // The fault is used up by one request. The user has no data here yet, so there is nothing to
    // go offline with, and the login has to fail without leaving offline mode set.
    cloud.control.addFault({ path: 'auth/login', status: 504, times: 1 });
    await expect(AuthService.login(credentials)).rejects.toBe('unknown username');
    expect(Lib.offline).toBe(false);

    await AuthService.login(credentials);
    // This breaks a request of the synchronisation and not the sign-in itself. The user is known
    // from the login before, so this one ends offline instead of failing.
    cloud.control.addFault({ path: 'current-max-id', cut: true });
    // Capitals in the address must still find the local user, and `Lib.userEmail` keeps the usual
    // spelling.
    await AuthService.login({ ...credentials, username: DEMO_EMAIL.toUpperCase() });
    expect(Lib.offline).toBe(true);
    expect(Lib.userEmail).toBe(DEMO_EMAIL);
    // The login at 111 and the one in capitals open the window; the refused first one does not.
    expect(WindowService.login).toHaveBeenCalledTimes(2);
  });

  // The data here belongs to a user whose old password no longer counts. The cloud's acceptance of
  // the new one has to be enough, even though the failing deployments leave the login offline.
  test('lets a user with data here in by a new password that the cloud takes, though nothing else arrives', async () => {
    await AuthService.login(credentials);
    home.provider.loginDto = { ...credentials, password: 'new' };
    cloud.control.setPassword({ email: DEMO_EMAIL, password: 'new' });
    cloud.control.addFault({ path: 'user/deployments', status: 500 });
    await AuthService.login({ ...credentials, password: 'new' });
    expect(Lib.offline).toBe(true);
    expect(Lib.userEmail).toBe(DEMO_EMAIL);
  });

  test('an answer that is no token opens nothing', async () => {
    await AuthService.login(credentials);
    // Valid JSON with status 200, but no token in it: the status alone must not let the wrong
    // password in. The login before makes the user known here, as an unknown one would get
    // 'unknown username' instead.
    cloud.control.addFault({ path: 'auth/login', status: 200, body: 'null', times: 1 });
    await expect(AuthService.login({ ...credentials, password: 'wrong' })).rejects.toBe('wrong password');
  });

  test('says what failed when the first synchronisation fails, whatever colleagues share with the user here', async () => {
    const shares = [
      { email: COLLEAGUE_EMAIL, role: 'OWNER' as const },
      { email: DEMO_EMAIL, role: 'READER' as const },
    ];
    // The colleague's login brings a record into this database that is also shared with the demo
    // user. That share must not make the demo user count as someone with data here, who could go
    // on offline.
    cloud.control.putItem({ kind: 'collar', record: { id: 41001 }, shares });
    const colleague = { ...credentials, username: COLLEAGUE_EMAIL };
    home.provider.loginDto = colleague;
    await AuthService.login(colleague);

    home.provider.loginDto = credentials;
    cloud.control.addFault({ path: 'user/deployments', status: 500, message: 'Out of order' });
    const failed = 'Your data could not be fetched from Tarvola Web. Cause: Out of order';
    await expect(AuthService.login(credentials)).rejects.toBe(failed);
    expect(Lib.offline).toBe(false);
    // The failed login leaves the previous user in place instead of a half signed-in new one.
    expect(Lib.userEmail).toBe(COLLEAGUE_EMAIL);
    cloud.control.clearFaults();
    await AuthService.login(credentials);
    expect(WindowService.login).toHaveBeenCalledTimes(2);
  });

  test('is online after it has taken the place of one whose synchronisation had failed', async () => {
    await AuthService.login(credentials);
    cloud.control.addFault({ path: 'user/deployments', status: 500 });
    let next: Promise<void> | undefined;
    // The failed synchronisation leads to the local password check, and the mock uses that moment
    // to mend the cloud and begin another login. The different `stayLoggedIn` keeps that login
    // from being taken for a repetition of the running one.
    vi.spyOn(CryptService, 'validatePassword').mockImplementationOnce(async () => {
      cloud.control.clearFaults();
      next = AuthService.login({ ...credentials, stayLoggedIn: false });
    });
    await expect(AuthService.login(credentials)).rejects.toBe('logged out');
    // The second login is awaited only here, because it began inside the mock while the first was
    // still running.
    await next;
    expect(Lib.offline).toBe(false);
  });

  test('has ended, and not failed, when the application ends during its synchronisation', async () => {
    await AuthService.login(credentials);
    // The first login has already asked for the deployments, so without this the count of one
    // below could be met before the second login gets there.
    cloud.control.clearRequests();
    cloud.control.addFault({ path: 'user/deployments', stall: true });
    const ended = expect(AuthService.login(credentials)).rejects.toBe('logged out');
    await expect.poll(() => cloud.control.requests('user/deployments')).toHaveLength(1);
    // The same order as in `AppService.finish`: `unset` waits for the synchronisation to end, and
    // only then is the database closed under it.
    await AppService.unset();
    await LibService.close();
    await ended;
  });

  test('does not fail offline because of a motion folder that cannot be listed', async () => {
    await AuthService.login(credentials);
    const { motionBinPath } = home.config.db;
    rmSync(motionBinPath, { recursive: true });
    // An empty file in place of the folder makes listing it fail, while the path still exists.
    writeFileSync(motionBinPath, '');
    cloud.control.addFault({ path: 'auth/login', cut: true });
    await AuthService.login(credentials);
    expect(Lib.offline).toBe(true);
    expect(WindowService.login).toHaveBeenCalledTimes(2);
  });

  describe('at the start', () => {
    const start = (app: Partial<AppConfig> = {}) => {
      // `isSet` makes `AppService.set` take its short way, which only loads windows, and
      // `Object.assign` gets past its `private` modifier. The configuration is copied, so the
      // overrides do not reach `home.config`. `start` returns before the login is done, which is
      // why the tests poll.
      Object.assign(AppService, { isSet: true, appConfig: { ...home.config.app, ...app } });
      AppService.start();
    };
    beforeEach(async () => {
      vi.spyOn(WindowService, 'start').mockResolvedValue();
      // With `isSet` already true, `AppService.set` does not reach its own call of
      // `WindowService.set`.
      await WindowService.set(home.config.win);
    });

    test('the user is asked when the cloud refuses the stored login, which is then forgotten', async () => {
      home.provider.loginDto = { ...credentials, password: 'outdated' };
      await storeCredentials(home.provider.loginDto);
      start();
      // Polling for this call is enough, as `_start` clears the stored credentials before it opens
      // the login window.
      await expect.poll(() => WindowService.start).toHaveBeenCalledOnce();
      expect(existsSync(file())).toBe(false);
      expect(Lib.offline).toBe(false);
      expect(WindowService.login).not.toHaveBeenCalled();
    });

    // `_start` tries the token before `autoLogin`. The token way passes on no password and stores
    // nothing, so the credentials file exists only for 'login'.
    test.each(['login', 'token'])('a developer is signed in with the configured %s', async (kind) => {
      const impersonate = { enabled: true, username: DEMO_EMAIL, password: 'none', token: await AuthApi.login() };
      // Emptied so that the check of the address below cannot be met by a value from before the
      // start.
      Lib.userEmail = '';
      start(kind === 'token' ? { impersonate } : { autoLogin: true, loginDto: credentials });
      await expect.poll(() => WindowService.login).toHaveBeenCalledOnce();
      expect(Lib.userEmail).toBe(DEMO_EMAIL);
      expect(Lib.offline).toBe(false);
      expect(existsSync(file())).toBe(kind === 'login');
    });
  });
});

// `activate` looks for a login form before a progress window. The first call finds only the
// progress, the second finds the form, and so each is focused once.
test('another launch brings the login window to the front, or the progress of a stored sign-in', () => {
  ProgressWindowService.sync({ text: 'Signing in' });
  AppService.activate();
  const loginForm = new FakeWindow({ name: 'Sign in' });
  WindowService.loginForm = loginForm;
  AppService.activate();
  expect(windows[0].focusCount).toBe(1);
  expect(loginForm.focusCount).toBe(1);
  loginForm.close();
});

// Being offline is what makes `sync` sign in first. The refused password then comes back as advice
// to the user instead of the cloud's own error.
test('a synchronisation tells a user with a new password to sign in with it', async () => {
  Lib.offline = true;
  cloud.control.setPassword({ email: DEMO_EMAIL, password: 'new' });
  const error = 'Tarvola Web no longer accepts your password. Log out, and sign in with the new one.';
  expect(await AppService.sync()).toEqual(failure(error));
  expect(ProgressWindowService.isOpen()).toBe(false);
});

test('a synchronisation that signs in first shows it, and can be closed', async () => {
  Lib.offline = true;
  cloud.control.addFault({ path: 'auth/login', stall: true });
  const run = AppService.sync();
  await expect.poll(() => ProgressWindowService.isOpen()).toBe(true);
  ProgressWindowService.close();
  expect(await run).toMatchObject({ success: false });
  cloud.control.clearFaults();
  // Succeeds only if the cancelled run has cleared `Lib.synchronizing`; otherwise it would be
  // refused as already synchronizing.
  expect(await AppService.sync()).toEqual({ success: true });
});

test('a synchronisation outlasts its window, whose place a radio call has taken', async () => {
  const run = AppService.sync();
  ProgressWindowService.rfConnection('Remove magnet');
  expect(await run).toEqual({ success: true });
  // Longer than the 200 ms after which a finished synchronisation closes its window, so a close
  // aimed at the wrong window would have happened by now. This `setTimeout` is the promise version
  // from Node.
  await setTimeout(300);
  expect([Lib.offline, ProgressWindowService.isOpen('Connecting')]).toEqual([false, true]);
  ProgressWindowService.close();
});

test('going offline ends a synchronisation, but no radio call that waits for its collar', () => {
  // `switchToOffline` reads the cloud's address from the private `config`, which is otherwise set
  // by `boot`.
  Object.assign(AppService, { config: home.config });
  ProgressWindowService.sync({ text: 'Synchronizing' });
  AppService.switchToOffline();
  expect(ProgressWindowService.isOpen()).toBe(false);
  // Without this the second `switchToOffline` would return at once, and the last check would hold
  // without testing anything.
  Lib.offline = false;
  ProgressWindowService.rfConnection('Remove magnet');
  AppService.switchToOffline();
  expect(ProgressWindowService.isOpen()).toBe(true);
  ProgressWindowService.close();
});

test('a second synchronisation or a database switch is refused while the first is still signing in', async () => {
  Lib.offline = true;
  const server = { host: 'localhost', port: 1, database: 'field', username: 'me', password: '' };
  // `sync` sets its flag before its first `await`, so the two calls started right after it already
  // find it set, though the first is still signing in.
  expect(await Promise.all([AppService.sync(), AppService.sync(), DataService.connectToPostgres(server)])).toEqual([
    { success: true },
    failure('already synchronizing'),
    failure('already synchronizing'),
  ]);
  expect(Lib.offline).toBe(false);
  expect(Lib.synchronizing).toBe(false);

  // The flag is free again, so the input itself is now judged. The next call has a valid host but
  // cannot connect, and must leave both SQLite in use and the flag cleared.
  expect(await DataService.connectToPostgres({ ...server, host: '' })).toEqual(failure('invalid input'));
  expect(await DataService.connectToPostgres(server)).toMatchObject({ success: false });
  expect(DataService.getDatabaseConnection().type).toBe('sqlite');
  expect(Lib.synchronizing).toBe(false);
});

// An answer such as 404 still proves that the server is there, while 503 counts as unreachable. A
// stalled request has to be given up before the test itself times out.
test.each([
  { fault: { status: 404 }, reachable: true },
  { fault: { status: 503 }, reachable: false },
  { fault: { stall: true }, reachable: false },
])('the network test answers $reachable for $fault', async ({ fault, reachable }) => {
  home.provider.fetchWindow = { ...fetchEndpoint, setUserAgent: () => undefined };
  cloud.control.addFault(fault);
  expect(await isReachable(cloud.url)).toBe(reachable);
});

test('marker icons stay inside their folder', async () => {
  DataService.set(home.config.app, home.config.db);
  // The file name is the number followed by the text, here 2 and 'ff0000'. Text with path
  // separators is refused, and the listing below shows that it leaves no file behind.
  await DataService.createMarkerIconFile(2, 'ff0000');
  expect(await DataService.createMarkerIconFile(2, '/../x')).toEqual(failure('invalid input'));
  expect(readdirSync(home.config.app.markerIcons)).toEqual(['2ff0000.svg']);
});

test('the motion folder has to be usable and a new one', async () => {
  vi.spyOn(Platform.dialogs, 'openFolder').mockResolvedValue(join(home.folder, 'missing'));
  expect(await DataService.setMotionBinPath()).toEqual(failure('no access'));
  // Refused because the failed choice above has left the original folder in use.
  expect(await DataService.resetMotionBinPath()).toEqual(failure('this path is already set'));
});

// Fifty files of one byte pass and 51 fail on their number alone. The last case has only two files
// but 30,000,001 bytes, so there the size decides.
test.each([
  { sizes: Array.from({ length: 50 }, () => 1), result: { success: true } },
  { sizes: Array.from({ length: 51 }, () => 1), result: failure('files too large') },
  { sizes: [15_000_000, 15_000_001], result: failure('files too large') },
])('an issue report with $sizes.length files gives $result', async ({ sizes, result }) => {
  const files = sizes.map((size, index) => ({ name: `${index}.bin`, content: new Uint8Array(size), type: '' }));
  expect(await MiscService.reportIssue('Subject', 'Text', files, true)).toEqual(result);
});

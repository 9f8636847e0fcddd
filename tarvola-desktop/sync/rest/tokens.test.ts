/*
 * Sends requests to recording servers to check when the access token is renewed, when a full login
 * takes the place of a refresh, and what becomes of a renewal that fails or comes late. Tests
 * choose the lifetimes of the tokens, send requests through UserApi, then compare the calls that
 * the auth server recorded with the bearer headers that reached the API. The login and a
 * successful auth answer are set again before each test, so a test may replace them freely.
 */
import { beforeEach, expect, test } from 'vitest';
import { Lib } from '#desktop/support/lib';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { AuthApi } from './auth.api';
import { EsriIdentityApi } from '../clients/esri-identity.api';
import { UserApi } from '../clients/user.api';
import { answer } from '../testing/recording-server';
import { useRecordingCloud } from '../testing/use-recording-cloud';
import { ApiService } from './api.service';

const home = useTestHome();
const cloud = useRecordingCloud(home);

const login = { username: 'ada', password: 'secret-password', stayLoggedIn: false };
/**
 * The name ends up in the bearer header, so a test can tell which token a request carried.
 */
const token = (name: string, accessSeconds = 3600, refreshSeconds = 7200) => ({
  access_token: `${name}-access`,
  refresh_token: `${name}-refresh`,
  expires_in: accessSeconds,
  refresh_expires_in: refreshSeconds,
});
const authCalls = () => cloud.auth.requests.map(({ url, body }) => [url, JSON.parse(String(body))]);
const bearers = () => cloud.api.requests.map(({ headers }) => headers.authorization);

beforeEach(() => {
  home.provider.loginDto = login;
  cloud.auth.respond = answer(token('new'));
});

// With 30 seconds left, the access token falls within the buffer that TokenKeeper adds, so it is
// renewed. The refresh token decides how: 7200 seconds allow a refresh, 30 seconds force a login.
test.each([
  { refreshSeconds: 7200, call: ['/api/auth/refresh-token', { refreshToken: 'old-refresh' }] },
  { refreshSeconds: 30, call: ['/api/auth/login', login] },
])('ten requests with an expiring token share one call to $call.0', async ({ refreshSeconds, call }) => {
  ApiService.setToken(token('old', 30, refreshSeconds));
  await Promise.all(Array.from({ length: 10 }, () => UserApi.get()));
  // The first request marks the renewal and the other nine wait for it, then find a token good for
  // 3600 seconds.
  expect(authCalls()).toEqual([call]);
  expect(bearers()).toEqual(Array(10).fill('Bearer new-access'));
});

test('nothing is renewed before the first token, with a good token, or offline', async () => {
  await UserApi.get();
  ApiService.setToken(token('good'));
  ApiService.switchToOffline(true);
  await UserApi.get();
  // A lifetime of 0 would force a renewal, were the check not skipped while offline.
  ApiService.setToken(token('expired', 0));
  Lib.offline = true;
  await UserApi.get();
  expect(authCalls()).toEqual([]);
  expect(bearers()).toEqual([undefined, 'Bearer good-access', 'Bearer expired-access']);
});

test('forgotten tokens lead to a full login', async () => {
  ApiService.setToken(token('old'));
  ApiService.unset();
  await UserApi.get();
  expect(authCalls()).toEqual([['/api/auth/login', login]]);
});

test('a refused refresh leads to a full login, and a refused login fails only the request that started it', async () => {
  ApiService.setToken(token('old', 0));
  const refusals = ['refresh-token', 'login'];
  // Each refusal is used up when given: the first request loses its refresh, then its login. The
  // second then starts a renewal of its own and gets a token.
  cloud.auth.respond = (response, request) =>
    refusals[0] && request.url.includes(refusals[0])
      ? answer(`no ${refusals.shift()}`, 401)(response, request)
      : answer(token('new'))(response, request);
  const [first, second] = [UserApi.get(), UserApi.get()];
  await expect(first).rejects.toContain('/api/auth/login failed with error: client');
  await second;
  expect(bearers()).toEqual(['Bearer new-access']);
});

test('a renewal that brings no token fails the request, which would go out without one', async () => {
  ApiService.setToken(token('old', 0));
  cloud.auth.respond = answer({});
  await expect(UserApi.get()).rejects.toContain('/api/auth/refresh-token failed');
  expect(bearers()).toEqual([]);
});

test('requests whose session the cloud has ended early sign in anew, once', async () => {
  ApiService.setToken(token('ended'));
  // By its lifetime the ended token is still good, so only the 401 can start the login.
  cloud.api.respond = (response, request) =>
    answer({ id: 1 }, request.headers.authorization === 'Bearer ended-access' ? 401 : 200)(response, request);
  await Promise.all([UserApi.get(), UserApi.get()]);
  expect(authCalls()).toEqual([['/api/auth/login', login]]);

  // Now the new token is refused too. One more login is tried, then the request fails instead of
  // repeating itself.
  cloud.api.respond = answer('refused', 401);
  await expect(UserApi.get()).rejects.toContain('Status: 401');
  expect(authCalls()).toHaveLength(2);
});

test('a request that waits for its token ends at logout, and the late token is not kept', async () => {
  ApiService.setToken(token('old', 0));
  const loggedOut = Promise.withResolvers<void>();
  cloud.auth.respond = (...exchange) => loggedOut.promise.then(() => answer(token('new'))(...exchange));
  const request = expect(UserApi.get()).rejects.toContain('error: logged out');
  // The renewal has to be under way before the logout, or there would be no late answer to
  // discard.
  await expect.poll(() => cloud.auth.requests).toHaveLength(1);
  ApiService.unset();
  loggedOut.resolve();
  await request;
  expect(ApiService.refreshToken).toBeUndefined();
  expect(bearers()).toEqual([]);
});

test('the request log holds no password, refresh token or authorisation code', async () => {
  ApiService.setToken(token('secret'));
  // Password, tokens and code all contain "secret", so one search of the logs covers them.
  cloud.auth.respond = cloud.api.respond = answer('refused', 401);
  const exchange = { code: 'secret-code', redirectUri: 'https://example.org' };
  await Promise.allSettled([AuthApi.login(), AuthApi.refreshToken(), EsriIdentityApi.exchange(exchange)]);
  expect(home.log('request').match(/ body: hidden/g)).toHaveLength(3);
  expect(home.log('request') + home.log()).not.toContain('secret');
});

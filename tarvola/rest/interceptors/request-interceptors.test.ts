/*
 * Runs the token, host and role interceptors in a chain and inspects the requests that come out at
 * the end. A fake `HttpBackend` records them and answers with prepared statuses. The first table
 * covers addresses for the fixed user; the second group swaps in an identity server whose token
 * text shows how it was obtained. Reading that text from the recorded headers reveals which steps
 * ran before each attempt.
 */
import {
  HttpBackend,
  HttpClient,
  HttpErrorResponse,
  type HttpRequest,
  HttpResponse,
  provideHttpClient,
  withInterceptors,
} from '@angular/common/http';
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { describe, expect, test, vi } from 'vitest';
import { AuthService, type BearerAuthService } from '#web/core/auth/auth.service';
import { FixedUserAuthService } from '#web/core/auth/fixed-user-auth.service';
import { BACKEND_HOST } from '#web/core/environment/hosts';
import * as dataMoveApi from '../data-move/data-move-api';
import * as invoicingApi from '../invoicing/invoicing-api';
import { backendHostInterceptor } from './backend-host.interceptor';
import { bearerTokenInterceptor } from './bearer-token.interceptor';
import { userRoleStringsInterceptor } from './user-role-strings.interceptor';

function setUp(providers: Provider[], answers: number[] = []) {
  const sent: HttpRequest<unknown>[] = [];
  const handle = (request: HttpRequest<unknown>) => {
    // The number of requests recorded so far picks the answer, so this has to run before the push.
    // With `[401]`, the first attempt is refused and the second gets 200.
    const status = answers[sent.length] ?? 200;
    sent.push(request);
    return status === 200 ? of(new HttpResponse()) : throwError(() => new HttpErrorResponse({ status }));
  };
  // The caller's providers come last, so they replace the fixed user when they bring their own
  // `AuthService`.
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([bearerTokenInterceptor, backendHostInterceptor, userRoleStringsInterceptor])),
      { provide: HttpBackend, useValue: { handle } },
      { provide: AuthService, useValue: new FixedUserAuthService('', 'ROLE_USER') },
      providers,
    ],
  });
  // The promise subscribes to the request, which sends it, and rejects if the stream fails.
  const send = (url = '/web/animals', method = 'GET') =>
    firstValueFrom(TestBed.inject(HttpClient).request(method, url));
  return { sent, send };
}

// The rows cover a plain relative address, an asset, an absolute address and one under a
// back-office base path. `/invoicing` is given as a list, so its first entry has to count.
test.each([
  ['https://cloud', '/web/devices', 'https://cloud/web/devices'],
  ['', '/web/devices', '/web/devices'],
  ['https://cloud', '/assets/logo.svg', '/assets/logo.svg'],
  ['https://cloud', 'http://other/x', 'http://other/x'],
  ['https://cloud', '/invoicing/articles', '/invoicing/articles'],
])('with the host "%s" the fixed user sends %s to %s, without a token', async (host, url, expected) => {
  const { sent, send } = setUp([
    { provide: BACKEND_HOST, useValue: host },
    { provide: invoicingApi.BASE_PATH, useValue: ['/invoicing'] },
    { provide: dataMoveApi.BASE_PATH, useValue: '' },
  ]);
  await send(url);
  expect(sent[0].url).toBe(expected);
  // The full list of header names is compared, which also proves that there is no `Authorization`
  // header.
  expect(sent[0].headers.keys()).toEqual(['use-new-user-role-strings']);
  expect(sent[0].headers.get('use-new-user-role-strings')).toBe('true');
});

describe('with the identity server', () => {
  // `token` is the state that the fake methods share. It starts as `expired`, and each way of
  // getting a new one leaves its own word.
  function signIn(overrides: Partial<BearerAuthService>, answers?: number[]) {
    let token = 'expired';
    const login = vi.fn(async () => void (token = 'signed-in'));
    const auth: Partial<BearerAuthService> = {
      enableBearerInterceptor: true,
      excludedUrls: [],
      shouldAddToken: () => true,
      shouldUpdateToken: () => true,
      isLoggedIn: () => true,
      isTokenExpired: () => false,
      updateToken: async (always) => {
        // The token changes only after a pause, so an interceptor that did not wait for the
        // refresh would send `expired`.
        await Promise.resolve();
        // A forced update always renews, while an ordinary one replaces only an expired token. The
        // preparation of a second attempt therefore leaves `renewed` in place.
        if (always) token = 'renewed';
        else if (token === 'expired') token = 'fresh';
        return true;
      },
      addTokenToHeader: (headers) => of(headers.set('Authorization', token)),
      login,
      ...overrides,
    };
    return { login, ...setUp([{ provide: AuthService, useValue: auth }], answers) };
  }

  // The signed-out user passes through both steps: the refresh gives `fresh`, then the silent
  // sign-in replaces it with `signed-in`. The exclusion for `POST` does not cover the `GET` that
  // `send` uses by default.
  test.each<[string, Partial<BearerAuthService>, string | null]>([
    ['an expired token is refreshed first', {}, 'fresh'],
    ['a signed-out user is signed in first', { isLoggedIn: () => false }, 'signed-in'],
    ['a foreign address gets no token', { shouldAddToken: () => false }, null],
    ['an excluded address gets none', { excludedUrls: [{ urlPattern: /animals/ }] }, null],
    [
      'an exclusion covers only its methods',
      { excludedUrls: [{ urlPattern: /animals/, httpMethods: ['POST'] }] },
      'fresh',
    ],
  ])('%s', async (_, overrides, token) => {
    const { sent, send, login } = signIn(overrides);
    await send();
    expect(sent[0].headers.get('Authorization')).toBe(token);
    expect(login.mock.calls).toEqual(token === 'signed-in' ? [[{ prompt: 'none' }]] : []);
  });

  // The refusal comes from the preparation and is no HTTP error, so it is not retried.
  test('a failed refresh sends nothing', async () => {
    const { sent, send } = signIn({ updateToken: () => Promise.reject(new Error('refused')) });
    await expect(send()).rejects.toThrow('refused');
    expect(sent).toEqual([]);
  });

  // Only the forced update fails. The ordinary one resolves without touching the token, which is
  // why the first attempt goes out with `expired`.
  const refuse = async (always?: boolean) => {
    if (always) throw new Error('refused');
    return false;
  };

  // `tokens` lists one entry for each attempt, so its length also checks the number of attempts.
  // Two 401 answers give `fresh`, then `renewed`, and no third try. A row without `status` has to
  // succeed in the end.
  test.each<[string, number[], Partial<BearerAuthService>, { tokens: string[]; status?: number; logins?: number }]>([
    ['a session that has ended is renewed', [401], {}, { tokens: ['fresh', 'renewed'] }],
    ['a second refusal is told', [401, 401], {}, { tokens: ['fresh', 'renewed'], status: 401 }],
    [
      'a session that cannot be renewed leads to the sign-in',
      [401],
      { updateToken: refuse, isTokenExpired: () => true },
      { tokens: ['expired'], status: 401, logins: 1 },
    ],
    [
      'while the identity server is out of reach, the page stays',
      [401],
      { updateToken: refuse },
      { tokens: ['expired'], status: 401 },
    ],
    ['any other refusal is told at once', [403], {}, { tokens: ['fresh'], status: 403 }],
  ])('%s', async (_, answers, overrides, { tokens, status, logins = 0 }) => {
    const { sent, send, login } = signIn(overrides, answers);
    await (status ? expect(send()).rejects.toMatchObject({ status }) : send());
    expect(sent.map(({ headers }) => headers.get('Authorization'))).toEqual(tokens);
    expect(login).toHaveBeenCalledTimes(logins);
  });
});

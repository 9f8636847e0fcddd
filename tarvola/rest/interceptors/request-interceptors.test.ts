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

function setUp(providers: Provider[], status = 200) {
  const sent: HttpRequest<unknown>[] = [];
  const handle = (request: HttpRequest<unknown>) => {
    sent.push(request);
    return status === 200 ? of(new HttpResponse()) : throwError(() => new HttpErrorResponse({ status }));
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([bearerTokenInterceptor, backendHostInterceptor, userRoleStringsInterceptor])),
      { provide: HttpBackend, useValue: { handle } },
      { provide: AuthService, useValue: new FixedUserAuthService('', 'ROLE_USER') },
      providers,
    ],
  });
  const send = (url = '/web/animals', method = 'GET') =>
    firstValueFrom(TestBed.inject(HttpClient).request(method, url));
  return { sent, send };
}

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
  expect(sent[0].headers.keys()).toEqual(['use-new-user-role-strings']);
  expect(sent[0].headers.get('use-new-user-role-strings')).toBe('true');
});

describe('with the identity server', () => {
  function signIn(overrides: Partial<BearerAuthService>, status?: number) {
    let token = 'expired';
    const login = vi.fn(async () => void (token = 'signed-in'));
    const auth: Partial<BearerAuthService> = {
      enableBearerInterceptor: true,
      excludedUrls: [],
      shouldAddToken: () => true,
      shouldUpdateToken: () => true,
      isLoggedIn: () => true,
      isTokenExpired: () => false,
      updateToken: () => Promise.resolve().then(() => Boolean((token = 'fresh'))),
      addTokenToHeader: (headers) => of(headers.set('Authorization', token)),
      login,
      ...overrides,
    };
    return { login, ...setUp([{ provide: AuthService, useValue: auth }], status) };
  }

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

  test('a failed refresh sends nothing', async () => {
    const { sent, send } = signIn({ updateToken: () => Promise.reject(new Error('refused')) });
    await expect(send()).rejects.toThrow('refused');
    expect(sent).toEqual([]);
  });

  test.each([
    { status: 401, expired: true, logins: 1 },
    { status: 401, expired: false, logins: 0 },
    { status: 403, expired: true, logins: 0 },
  ])('a $status with expired = $expired opens the sign-in $logins time(s)', async ({ status, expired, logins }) => {
    const { send, login } = signIn({ isTokenExpired: () => expired }, status);
    await expect(send()).rejects.toMatchObject({ status });
    expect(login).toHaveBeenCalledTimes(logins);
  });
});

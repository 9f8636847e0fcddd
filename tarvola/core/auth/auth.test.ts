/*
 * Checks who counts as signed in under each kind of AuthService, which requests carry the bearer
 * token, and which paths open without signing in. The session test drives LoggedInUserService
 * through a KeycloakAuthService whose network methods are stubbed. The other tests call the code
 * directly and need no running identity server.
 */
import { HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { AuthService } from './auth.service';
import { KeycloakAuthService } from './keycloak-auth.service';
import { LoggedInUserService } from './logged-in-user.service';
import { isPublicPagePath } from './public-pages';

test('the desktop build has its fixed user', () => {
  expect(TestBed.inject(LoggedInUserService).state()).toEqual({
    authenticated: true,
    isAdmin: false,
    username: '',
    roles: ['ROLE_USER'],
  });
});

test('a browser session signs in, renews its token and signs out', () => {
  const auth = new KeycloakAuthService();
  const login = vi.spyOn(auth, 'login').mockResolvedValue();
  const updateToken = vi.spyOn(auth, 'updateToken').mockResolvedValue(true);
  const logout = vi.spyOn(auth, 'logout').mockResolvedValue();
  // The override must come before the first inject, because LoggedInUserService reads the provider
  // and subscribes to its events in its constructor. The client was never started, so isLoggedIn
  // is false and that constructor calls login.
  TestBed.overrideProvider(AuthService, { useValue: auth });

  const user = TestBed.inject(LoggedInUserService);
  auth.keycloakEvents$.next({ type: 'tokenExpired' });
  user.logout$.next();

  expect(user.isAuthenticated()).toBe(false);
  expect(login).toHaveBeenCalledOnce();
  expect(updateToken).toHaveBeenCalledOnce();
  expect(logout).toHaveBeenCalledWith(location.origin);
});

test.each([
  ['/web/animals', true],
  ['/web/assets/1', true],
  ['assets/icons/skull.svg', false],
  [new URL('assets/icons/skull.svg', document.baseURI).href, false],
  ['https://maps.example/layer', false],
  ['//maps.example/layer', false],
])('%s gets the token: %s', (url, getsToken) => {
  // URLs are resolved as a browser would: '//maps.example/layer' borrows only the scheme, so its
  // origin is foreign and it gets no token.
  expect(new KeycloakAuthService().shouldAddToken(new HttpRequest('GET', url))).toBe(getsToken);
});

test('public pages', () => {
  // Trailing slashes are stripped before the lookup, so '/' becomes an empty string and matches
  // nothing.
  expect(['/Unsubscribe', '/unsubscribe//', '/unsubscribe/x', '/'].map(isPublicPagePath)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

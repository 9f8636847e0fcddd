/*
 * Checks what happens before the first page: which user is remembered, whether a sign-in is
 * started and which headers a request carries. The first tests call `prepareForHost` and look at
 * the stored user; the others build the test bed from the real `appConfig`, replacing single
 * providers, so that its initializers and HTTP set-up are exercised.
 */
import { HttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { ApplicationInitStatus } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { AuthService } from '#web/core/auth/auth.service';
import { FixedUserAuthService } from '#web/core/auth/fixed-user-auth.service';
import { environment } from '#web/core/environment/environment';
import { LocalStorageService } from '#web/core/storage/local-storage.service';
import { eventually } from '#web/shared/testing/screen';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { appConfig } from './app.config';
import { prepareForHost } from './prepare-for-host';

const storedUser = () => localStorage.getItem('currentlyLoggedInUser');

test("the shell's user is remembered, also in a fresh profile", async () => {
  fakeDesktopBridge({ user: { get: () => ({ email: 'ann@example.org' }) } });
  prepareForHost(environment);
  // The bridge's answer arrives later, so the stored name is waited for.
  await eventually(() => expect(storedUser()).not.toBeNull());
  // Creating the storage service must not wipe the name that was stored before it existed.
  TestBed.inject(LocalStorageService);
  expect(storedUser()).toBe('ann@example.org');
});

test('only a development build seeds the user, and only once', () => {
  prepareForHost({ ...environment, username: 'ann' });
  expect(storedUser()).toBeNull();
  // The second run finds "bob" already stored and must not replace him with "eve".
  for (const username of ['bob', 'eve']) prepareForHost({ ...environment, production: false, username });
  expect(storedUser()).toBe('bob');
});

test.each([
  { path: '/collars', signIns: 1 },
  { path: '/unsubscribe', signIns: 0 },
])('$path signs in $signIns time(s)', async ({ path, signIns }) => {
  // The address must be in place before the test bed starts, because it decides whether anybody is
  // signed in. It is put back afterwards, since the tests share one history.
  history.replaceState(null, '', path);
  onTestFinished(() => history.replaceState(null, '', '/'));
  const auth = new FixedUserAuthService('', 'ROLE_USER');
  const init = vi.spyOn(auth, 'init');
  // The last provider for a token wins, so the spied service has to follow those of the
  // application.
  TestBed.configureTestingModule({ providers: [...appConfig.providers, { provide: AuthService, useValue: auth }] });
  await TestBed.inject(ApplicationInitStatus).donePromise;
  expect(init).toHaveBeenCalledTimes(signIns);
});

test('requests of the desktop build name the fixed user and carry no token', () => {
  TestBed.configureTestingModule({ providers: [...appConfig.providers, provideHttpClientTesting()] });
  TestBed.inject(HttpClient).get('/web/animals').subscribe();
  const { headers } = TestBed.inject(HttpTestingController).expectOne('/web/animals').request;
  // The whole set of headers is compared, so an additional one, such as an authorization header,
  // would fail the test.
  expect(Object.fromEntries(headers.keys().map((name) => [name, headers.get(name)]))).toEqual({
    'x-forwarded-user': '',
    'x-forwarded-groups': 'ROLE_USER',
    'use-new-user-role-strings': 'true',
  });
});

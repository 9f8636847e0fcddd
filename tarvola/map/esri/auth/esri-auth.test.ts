/*
 * Drives the Esri sign-in, its access tokens and the rule for who may receive them, against a
 * shell whose identity calls a test can replace through serve. The sign-in tests follow a returned
 * address through the state check and the code exchange to the session and token that result. The
 * later ones hold answers back or move expiry times, to show which token a caller ends up with.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import type { EsriAccessTokenDto, EsriSessionDto } from '#common/records/account/map-identity';
import { eventually, settle } from '#web/shared/testing/screen';
import { portalUrl, useArcGis } from '../testing/use-arcgis';
import { EsriAccessTokenService } from './esri-access-token.service';
import { EsriAuthService } from './esri-auth.service';
import { mayReceiveToken } from './token-recipients';

const { notices, shell } = useArcGis();

test('a sign-in sends a fresh state, exchanges the returned code and keeps its token', async () => {
  // Plays the sign-in page: it echoes the state found in the address it was given, so the return
  // passes the comparison.
  const authorize = (address: string, back: string) =>
    `${back}?code=abc&state=${new URL(address).searchParams.get('state')}`;
  shell().serve({ esriIdentity: { authorize } });
  const auth = TestBed.inject(EsriAuthService);
  auth.login();

  await eventually(() => expect(auth.username()).toBe('ranger'));
  // The flag is cleared by reading it, so the second call gives false.
  expect([auth.consumeJustLinked(), auth.consumeJustLinked()]).toEqual([true, false]);
  expect(await TestBed.inject(EsriAccessTokenService).token()).toBe('token-1');
});

test.each([
  { query: 'code=abc&state=forged', status: 0, shown: [] },
  { query: 'error=access_denied', status: 0, shown: ['Esri sign-in failed (access_denied)'] },
  { query: 'code=abc&state=sent', status: 502, shown: ['Esri temporarily unavailable'] },
  { query: 'code=abc&state=sent', status: 400, shown: ['Esri sign-in failed'] },
])(
  'a return with $query (exchange: $status) signs nobody in and uses up the state',
  async ({ query, status, shown }) => {
    // Status 0 marks the cases that need no failing exchange. The others reject with plain text,
    // as a shell does, and the status has to be read out of that text.
    if (status) shell().serve({ esriIdentity: { exchange: () => Promise.reject(`Error: Status: ${status}`) } });
    // Stored as JSON, hence the inner quotes around the value.
    sessionStorage.setItem('esri-oauth-state', '"sent"');
    const auth = TestBed.inject(EsriAuthService);

    expect(await auth.handleCallbackUrl(`tarvola://esri-callback?${query}`)).toBe(false);
    expect([auth.isAuthenticated(), sessionStorage.getItem('esri-oauth-state')]).toEqual([false, null]);
    expect(notices).toEqual(shown);
  },
);

test('what was asked for before a sign-out reaches neither the page nor the next user', async () => {
  const session = Promise.withResolvers<EsriSessionDto>();
  const token = Promise.withResolvers<EsriAccessTokenDto>();
  const [auth, tokens] = [TestBed.inject(EsriAuthService), TestBed.inject(EsriAccessTokenService)];
  shell().serve({ esriIdentity: { getSession: () => session.promise, getAccessToken: () => token.promise } });
  // Both requests are under way before the sign-out and get their answers only after the next
  // user's token is set.
  const late = [auth.loadSession(), tokens.token()];
  shell().serve({ esriIdentity: { getSession: () => ({ authenticated: false }) } });
  auth.logout();
  await settle();
  tokens.set('hers', Date.now() + 600_000);
  session.resolve({ authenticated: true, username: 'ranger' });
  token.resolve({ accessToken: 'his', expiresAt: '2100-01-01T00:00:00Z' });
  await Promise.all(late);
  expect([auth.isAuthenticated(), await tokens.token()]).toEqual([false, 'hers']);
});

test('a token in its last minute is fetched again, once for all callers', async () => {
  const tokens = TestBed.inject(EsriAccessTokenService);
  tokens.set('old', Date.now() + 600_000);
  expect(await tokens.token()).toBe('old');
  // Exactly 60 seconds ahead already counts as the last minute, while the ten minutes above do
  // not.
  tokens.set('old', Date.now() + 60_000);
  expect(await Promise.all([tokens.token(), tokens.token()])).toEqual(['token-1', 'token-1']);
});

test.each([
  [`${portalUrl}/rest/services/A`, true],
  ['https://services3.arcgis.com/a', true],
  ['http://services3.arcgis.com/a', false],
  ['http://portal.example/a', false],
  ['https://notarcgis.com/a', false],
  ['https://arcgis.com.evil.example/a', false],
  ['https://portal.example@evil.example/a', false],
  ['http://localhost/a', false],
])('%s may have the token: %s', (address, expected) => {
  expect(mayReceiveToken(address)).toBe(expected);
});

/*
 * Checks how tokens are decoded and judged, and that the page posts a token unchanged. The first
 * test asks the service directly, once for each row of the table. The second goes through the
 * router, so that the query string is parsed as in the application.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { RouterTestingHarness } from '@angular/router/testing';
import { expect, test } from 'vitest';
import { click } from '#web/shared/testing/screen';
import { frameProviders } from '../testing/frame-providers';
import { UnsubscribePageComponent } from './unsubscribe-page.component';
import { UnsubscribeService } from './unsubscribe.service';

/**
 * Below the service's limit of 1_000_000_000_000, so it counts as seconds and lies about a
 * thousand years after 1970.
 */
const exp = 32_000_000_000;
const tokenOf = (claims: object) => `${btoa(JSON.stringify(claims))}.signature`;

test.each([
  { token: '', result: { status: 'invalid-token' } },
  { token: '%%%.x', result: { status: 'invalid-token' } },
  { token: tokenOf({ rv: 'a', exp: '1' }), result: { status: 'invalid-token' } },
  { token: tokenOf({ rv: 'a', exp: 1_700_000_000 }), result: { status: 'expired' } },
  { token: tokenOf({ rv: 'a', exp: 1_700_000_000_000 }), result: { status: 'expired' } },
  {
    token: tokenOf({ rv: 'a', exp, collar: 12 }),
    result: { status: 'valid', payload: { rv: 'a', exp, collar: '12' } },
  },
  { token: tokenOf({ rv: 'a', exp, collar: 1.5 }), result: { status: 'valid', payload: { rv: 'a', exp } } },
  {
    token: tokenOf({ rv: '>>>???', exp }).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', ''),
    result: { status: 'valid', payload: { rv: '>>>???', exp } },
  },
])('the token $token is $result.status', ({ token, result }) => {
  TestBed.configureTestingModule({ providers: frameProviders() });
  // `toEqual` skips undefined properties, so the collar 1.5, which the service drops, matches a
  // payload without `collar`.
  expect(TestBed.inject(UnsubscribeService).evaluateToken(token)).toEqual(result);
});

test('a token with an unescaped "+" is sent as it stands in the address', async () => {
  TestBed.configureTestingModule({
    providers: frameProviders([{ path: 'unsubscribe', component: UnsubscribePageComponent }]),
  });
  const token = `${btoa(JSON.stringify({ rv: 'a>>>', exp }))}.a+b/c+`;
  // Makes sure that the encoded claims hold a "+" too, not just the signature; otherwise the test
  // would not cover decoding.
  expect(token).toMatch(/\+.*\./);
  await RouterTestingHarness.create(`/unsubscribe?token=${token}`);
  await click('Unsubscribe from all emails');
  // `expectOne` fails unless exactly one request matches, so this also shows that the click sent a
  // single POST.
  const { request } = TestBed.inject(HttpTestingController).expectOne(({ method }) => method === 'POST');
  expect(request.body).toEqual({ token, scope: 'ALL' });
});

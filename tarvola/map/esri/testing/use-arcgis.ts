/*
 * Replaces the two things the ArcGIS code talks to, the shell's cloud and the page's `fetch`, with
 * predictable fakes. `useArcGis` registers a `beforeEach`, so it is called once outside the tests,
 * while `signIn` and `serveJson` belong inside a test. What they return stays live: the lists fill
 * up while the test runs.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, onTestFinished, vi } from 'vitest';
import type { EsriAccessTokenDto } from '#common/records/account/map-identity';
import { environment } from '#web/core/environment/environment';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { frameProviders } from '#web/shell/testing/frame-providers';
import { fakeDesktopBridge } from '#web/testing/fake-bridges';
import { EsriAuthService } from '../auth/esri-auth.service';

export const portalUrl = 'https://portal.example/gis';

/** Gives each test a portal's settings and a shell whose cloud hands out the tokens "token-1", "token-2" and so on. */
export function useArcGis() {
  const notices: string[] = [];
  let shell: ReturnType<typeof fakeDesktopBridge>;

  beforeEach(() => {
    const { esriClientId, esriPortalUrl } = environment;
    // `environment` is one object for all tests, so its two values are put back even when a test
    // fails.
    onTestFinished(() => void Object.assign(environment, { esriClientId, esriPortalUrl }));
    Object.assign(environment, { esriClientId: 'client', esriPortalUrl: portalUrl });
    localStorage.clear();
    // Emptied in place, because the tests hold this same array.
    notices.length = 0;

    // Starts anew for each test. `exchange` and `getAccessToken` share it, so a number tells how
    // many tokens were handed out before.
    let count = 0;
    const newToken = (): EsriAccessTokenDto => ({ accessToken: `token-${++count}`, expiresAt: '2100-01-01T00:00:00Z' });
    shell = fakeDesktopBridge({
      esriIdentity: {
        exchange: newToken,
        getAccessToken: newToken,
        getSession: () => ({ authenticated: true, username: 'ranger', baseTileAccess: true }),
        deleteSession: () => undefined,
      },
    });
    const note = (text: string) => void notices.push(text);
    TestBed.configureTestingModule({
      providers: [frameProviders(), { provide: SnackbarService, useValue: { error: note, info: note } }],
    });
  });

  // `shell` is a function because the variable is filled only in `beforeEach`, after the caller
  // has taken this object apart.
  return { notices, shell: () => shell, signIn: () => TestBed.inject(EsriAuthService).loadSession() };
}

/** Answers the page's `fetch` calls with JSON, and lists their addresses. */
export function serveJson(answer: (url: URL) => unknown): URL[] {
  const requests: URL[] = [];
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
    const url = new URL(String(address));
    // Noted before the answer is awaited, so a request whose answer is held back is listed too.
    requests.push(url);
    // The status is 200 even for an error body, as with ArcGIS itself.
    return Response.json(await answer(url));
  });
  onTestFinished(() => spy.mockRestore());
  return requests;
}

/*
 * Runs the OAuth code flow for an ArcGIS account and holds the resulting session as a signal.
 * login stores a random state and opens the portal. The answer returns through handleRedirectCode
 * in a browser or handleCallbackUrl on the desktop, and both end in handleCallbackParams, which
 * compares the state, exchanges the code and loads the session. The access token goes to the token
 * service, and the state waits in session storage, since a browser leaves the page in between.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import type { EsriSessionDto } from '#common/records/account/map-identity';
import { environment } from '#web/core/environment/environment';
import { reloadable } from '#web/core/requests/reloadable';
import { SessionStorageService } from '#web/core/storage/session-storage.service';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { EsriRestService } from '../esri-rest.service';
import { EsriAccessTokenService } from './esri-access-token.service';
import {
  errorHttpStatus,
  esriDateToMillis,
  esriOAuthReturnUrlKey,
  esriOAuthStateKey,
  esriRedirectUri,
} from './esri-sign-in';

export interface EsriSession {
  authenticated: boolean;
  username?: string;
  /** Milliseconds since 1970. */
  expiresAt?: number;
  /** The account may use the ArcGIS base maps. */
  baseTileAccess: boolean;
}

/**
 * Missing flags become false, and the expiry date becomes milliseconds.
 */
const toSession = ({ authenticated, username, expiresAt, baseTileAccess }: EsriSessionDto): EsriSession => ({
  authenticated: Boolean(authenticated),
  username,
  expiresAt: esriDateToMillis(expiresAt),
  baseTileAccess: Boolean(baseTileAccess),
});

const signInFailed = 'Esri sign-in failed';

/** Links an ArcGIS account. The portal gives a code, and the cloud turns it into a session that it keeps. */
@Injectable({ providedIn: 'root' })
export class EsriAuthService {
  private readonly transport = inject(EsriRestService);
  private readonly tokens = inject(EsriAccessTokenService);
  private readonly storage = inject(SessionStorageService);
  private readonly snackbar = inject(SnackbarService);
  /**
   * Undefined until a session is loaded and again after signing out. The computed values below
   * read that as not signed in and without base maps.
   */
  private readonly session = reloadable<EsriSession | undefined>(
    () => this.transport.getSession().pipe(map(toSession)),
    undefined,
  );

  /**
   * Without a client id there is nothing to sign in with, and login does nothing.
   */
  readonly available = Boolean(environment.esriClientId);
  readonly justLinked = signal(false);
  readonly username = computed(() => this.session()?.username);
  readonly baseTileAccess = computed(() => this.session()?.baseTileAccess ?? false);
  readonly isAuthenticated = computed(() => this.session()?.authenticated ?? false);

  login(): void {
    if (!this.available) return;
    // Goes out with the request and must come back unchanged, which ties the portal's answer to
    // this very sign-in.
    const state = crypto.randomUUID();
    this.storage.set(esriOAuthStateKey, state);
    const address = this.buildAuthorizeUrl(state);
    if (environment.desktop) {
      // The desktop application stays open, so the returned address arrives here as a value. An
      // empty result, or no observable at all, ends the attempt without a message.
      this.transport.authorize(address, esriRedirectUri())?.subscribe({
        next: (returned) => returned && void this.handleCallbackUrl(returned),
        error: () => this.snackbar.error(signInFailed),
      });
    } else {
      // Must be stored before the next line, which leaves the page and with it all state in
      // memory.
      this.storage.set(esriOAuthReturnUrlKey, location.pathname + location.search);
      location.assign(address);
    }
  }

  logout(): void {
    // The token goes at once, without waiting for the cloud's answer. The session is cleared
    // whether the request succeeds or fails, so the user is signed out here in either case.
    this.tokens.invalidate();
    this.transport.deleteSession().subscribe({
      complete: () => this.session.set(undefined),
      error: (error: unknown) => {
        this.session.set(undefined);
        this.handleApiError(error);
      },
    });
  }

  buildAuthorizeUrl(state: string): string {
    const query = new URLSearchParams({
      client_id: environment.esriClientId,
      response_type: 'code',
      redirect_uri: esriRedirectUri(),
      state,
    });
    return `${environment.esriPortalUrl}/sharing/rest/oauth2/authorize?${query}`;
  }

  /** The return in a browser, where the portal's answer is the page's own address. */
  handleRedirectCode(): Promise<boolean> {
    // Takes the code out of the address without loading the page again, so that a reload does not
    // send a used code.
    const dropQuery = () => history.replaceState(history.state, '', location.pathname);
    return this.handleCallbackParams(new URLSearchParams(location.search), dropQuery);
  }

  handleCallbackUrl(address: string): Promise<boolean> {
    return this.handleCallbackParams(new URL(address).searchParams);
  }

  /** True only when a code was exchanged and the session loaded. */
  async handleCallbackParams(query: URLSearchParams, cleanUp?: () => void): Promise<boolean> {
    // For ?code=a&state=b this gives 'a', 'b' and null. With neither a code nor an error the
    // address is no answer from the portal, and the stored state stays for the one still to come.
    const [code, state, refusal] = ['code', 'state', 'error'].map((name) => query.get(name));
    if (!code && !refusal) return false;
    // Read and removed before the first wait, so a state serves for one answer: a second call with
    // the same address finds none and stops before the exchange.
    const sentState = this.storage.getParsed(esriOAuthStateKey);
    this.storage.remove(esriOAuthStateKey);
    cleanUp?.();

    if (!code) this.snackbar.error(`${signInFailed} (${refusal})`);
    // The conditions are checked from left to right, so the exchange starts only with a code and a
    // state equal to the stored one.
    if (!code || !state || state !== sentState || !(await this.exchange(code))) return false;
    await this.loadSession();
    return true;
  }

  async loadSession(): Promise<void> {
    try {
      // A failure is dealt with here and not thrown on, so whoever awaits this method continues in
      // either case.
      await firstValueFrom(this.session.load());
    } catch (error) {
      this.handleApiError(error);
    }
  }

  /**
   * Reading uses the flag up: after a sign-in the first call gives true and the next one false.
   */
  consumeJustLinked(): boolean {
    const justLinked = this.justLinked();
    this.justLinked.set(false);
    return justLinked;
  }

  handleApiError(error: unknown): void {
    // Two statuses matter. 502 gives a message and keeps the session, since the account is still
    // linked, while 401 drops both the token and the session. Others pass silently here, and a
    // caller that needs a message adds its own, as exchange does.
    const status = errorHttpStatus(error);
    if (status === 502) this.snackbar.error('Esri temporarily unavailable');
    if (status === 401) {
      this.tokens.invalidate();
      this.session.set(undefined);
    }
  }

  private async exchange(code: string): Promise<boolean> {
    try {
      const answer = await firstValueFrom(this.transport.exchange({ code, redirectUri: esriRedirectUri() }));
      // Kept right away, so the next request for a token need not ask the cloud while this one is
      // valid. Without an expiry date it counts as run out and is renewed on first use.
      this.tokens.set(answer.accessToken, esriDateToMillis(answer.expiresAt));
      this.justLinked.set(true);
      return true;
    } catch (error) {
      this.handleApiError(error);
      // handleApiError has already reported a 502, and a second message would follow on the first.
      if (errorHttpStatus(error) !== 502) this.snackbar.error(signInFailed);
      return false;
    }
  }
}

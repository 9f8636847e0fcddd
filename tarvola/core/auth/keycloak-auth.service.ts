/*
 * Wraps keycloak-js behind the BearerAuthService contract. init loads the library, creates the
 * client and keeps it in one private field that the other methods read. Before init, the state
 * queries answer as for a signed-out user, while methods that go through the client getter throw.
 * Token expiry leaves through keycloakEvents$, and the subscriber decides whether to call
 * updateToken.
 */
import type { HttpHeaders, HttpRequest } from '@angular/common/http';
import type { default as Keycloak, KeycloakLoginOptions } from 'keycloak-js';
import { type Observable, of, Subject } from 'rxjs';
import { environment } from '../environment/environment';
import type { AuthEvent, AuthOptions, BearerAuthService, ExcludedUrl } from './auth.service';

/** A token with less life left than this is renewed before a request uses it. */
const minimumValiditySeconds = 20;

/** The identity-server client of the browser build. */
export class KeycloakAuthService implements BearerAuthService {
  readonly enableBearerInterceptor = true;
  readonly excludedUrls: readonly ExcludedUrl[] = [];
  readonly keycloakEvents$ = new Subject<AuthEvent>();
  private keycloak?: Keycloak;

  async init({ config, initOptions, loadUserProfileAtStartUp }: AuthOptions): Promise<boolean> {
    const { default: Client } = await import('keycloak-js');
    const keycloak = new Client(config);
    // Hooked up before keycloak.init, so that an expiry during start-up is reported too.
    keycloak.onTokenExpired = () => this.keycloakEvents$.next({ type: 'tokenExpired' });
    this.keycloak = keycloak;
    const authenticated = await keycloak.init(initOptions);
    if (authenticated && loadUserProfileAtStartUp) await keycloak.loadUserProfile();
    return authenticated;
  }

  isLoggedIn(): boolean {
    return this.keycloak?.authenticated ?? false;
  }

  /**
   * Needs the profile, which init loads only with loadUserProfileAtStartUp; being authenticated is
   * not enough, and without a profile this throws.
   */
  getUsername(): string {
    const username = this.keycloak?.profile?.username;
    if (username === undefined) throw new Error('Nobody is signed in.');
    return username;
  }

  /**
   * Collects the roles of every client in the token, then the realm's. A role held in two places
   * is listed twice.
   */
  getUserRoles(): string[] {
    const clientRoles = Object.values(this.keycloak?.resourceAccess ?? {}).flatMap((access) => access.roles);
    return [...clientRoles, ...(this.keycloak?.realmAccess?.roles ?? [])];
  }

  /**
   * Narrower than getUserRoles: without a resource argument, hasResourceRole looks only at this
   * client's own roles.
   */
  isUserInRole(role: string): boolean {
    return this.client.hasResourceRole(role) || this.client.hasRealmRole(role);
  }

  async login(options?: KeycloakLoginOptions): Promise<void> {
    await this.client.login(options);
  }

  async logout(redirectUri?: string): Promise<void> {
    await this.client.logout({ redirectUri });
  }

  /** The token is for our own backend: map services and other hosts never see it, and our own assets need none. */
  shouldAddToken({ url }: HttpRequest<unknown>): boolean {
    const { origin, href } = new URL(url, document.baseURI);
    if (href.startsWith(new URL('assets/', document.baseURI).href)) return false;
    return origin === location.origin || origin === new URL(environment.backendHost, location.href).origin;
  }

  shouldUpdateToken(): boolean {
    return this.isLoggedIn();
  }

  async updateToken(always = false): Promise<boolean> {
    // keycloak-js renews when less than the given number of seconds is left: 15 seconds left
    // renews, 60 does not, and -1 forces it.
    return this.client.updateToken(always ? -1 : minimumValiditySeconds);
  }

  addTokenToHeader(headers: HttpHeaders): Observable<HttpHeaders> {
    const token = this.keycloak?.token;
    // HttpHeaders is immutable, so set returns a new object and the result has to be used.
    return of(token ? headers.set('Authorization', `Bearer ${token}`) : headers);
  }

  isTokenExpired(): boolean {
    return !this.isLoggedIn() || this.client.isTokenExpired();
  }

  private get client(): Keycloak {
    if (!this.keycloak) throw new Error('The identity-server client has not been started.');
    return this.keycloak;
  }
}

import type { HttpHeaders, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import type { KeycloakInitOptions, KeycloakLoginOptions } from 'keycloak-js';
import type { Observable } from 'rxjs';
import { environment } from '../environment/environment';
import { FixedUserAuthService } from './fixed-user-auth.service';
import { KeycloakAuthService } from './keycloak-auth.service';

export interface AuthOptions {
  config: { url: string; realm: string; clientId: string };
  initOptions: KeycloakInitOptions;
  loadUserProfileAtStartUp: boolean;
}

export interface AuthEvent {
  type: 'tokenExpired';
}

/** Requests that go out without a token; no methods means every method. */
export interface ExcludedUrl {
  urlPattern: RegExp;
  httpMethods?: string[];
}

/** Who is signed in: the build's fixed user, or whoever the identity server says. */
@Injectable({
  providedIn: 'root',
  useFactory: () =>
    environment.useAuthInterceptor
      ? new FixedUserAuthService(environment.username, 'ROLE_USER')
      : new KeycloakAuthService(),
})
export abstract class AuthService {
  abstract readonly keycloakEvents$: Observable<AuthEvent>;
  abstract init(options: AuthOptions): Promise<boolean>;
  abstract isLoggedIn(): boolean;
  abstract getUsername(): string;
  abstract getUserRoles(): string[];
  abstract isUserInRole(role: string): boolean;
  abstract logout(redirectUri?: string): Promise<void>;
}

/** What an authentication service that holds access tokens offers besides. */
export interface BearerAuthService extends AuthService {
  readonly enableBearerInterceptor: boolean;
  readonly excludedUrls: readonly ExcludedUrl[];
  shouldAddToken(request: HttpRequest<unknown>): boolean;
  shouldUpdateToken(request: HttpRequest<unknown>): boolean;
  /** Renews the token when its time is nearly up, or always. */
  updateToken(always?: boolean): Promise<boolean>;
  login(options?: KeycloakLoginOptions): Promise<void>;
  addTokenToHeader(headers: HttpHeaders): Observable<HttpHeaders>;
  isTokenExpired(): boolean;
}

export function supportsBearer(auth: AuthService): auth is BearerAuthService {
  return 'enableBearerInterceptor' in auth;
}

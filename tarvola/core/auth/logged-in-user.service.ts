/*
 * Turns the current AuthService into signals for the pages. The constructor copies the user into
 * state if someone is signed in, or else starts a login where the service supports bearer tokens.
 * It then subscribes to token expiry and to logout$ until the injector is destroyed.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, map, Subject } from 'rxjs';
import { AuthService, supportsBearer } from './auth.service';

export interface LoginState {
  authenticated: boolean;
  isAdmin: boolean;
  username: string;
  roles: string[];
}

/** Who is signed in. The state is read once: signing in or out leaves the page. */
@Injectable({ providedIn: 'root' })
export class LoggedInUserService {
  private readonly auth = inject(AuthService);

  readonly state = signal<LoginState>({ authenticated: false, isAdmin: false, username: '', roles: [] });
  readonly username = computed(() => this.state().username);
  readonly isAdmin = computed(() => this.state().isAdmin);
  readonly isAuthenticated = computed(() => this.state().authenticated);
  readonly roles = computed(() => this.state().roles);

  /** Emit to sign out. */
  readonly logout$ = new Subject<void>();
  /**
   * The renewal happens inside map, so it needs a subscriber, and each further subscriber would
   * start another one per expiry. The promise is passed on without being awaited.
   */
  readonly refreshToken$ = this.auth.keycloakEvents$.pipe(
    filter((event) => event.type === 'tokenExpired'),
    map(() => (supportsBearer(this.auth) ? this.auth.updateToken() : undefined)),
  );

  constructor() {
    if (this.auth.isLoggedIn()) {
      this.state.set({
        authenticated: true,
        username: this.auth.getUsername(),
        roles: this.auth.getUserRoles(),
        isAdmin: this.auth.isUserInRole('ROLE_ADMIN'),
      });
    } else if (supportsBearer(this.auth)) {
      void this.auth.login();
    }
    // takeUntilDestroyed without an argument needs an injection context, so these subscriptions
    // belong in the constructor.
    this.refreshToken$.pipe(takeUntilDestroyed()).subscribe();
    this.logout$.pipe(takeUntilDestroyed()).subscribe(() => void this.auth.logout(location.origin));
  }
}

import { NEVER } from 'rxjs';
import type { AuthService } from './auth.service';

/** A user who is always signed in, for hosts that do the signing in before they load the pages. */
export class FixedUserAuthService implements AuthService {
  readonly keycloakEvents$ = NEVER;

  constructor(
    private readonly username: string,
    private readonly role: string,
  ) {}

  async init(): Promise<boolean> {
    return true;
  }

  isLoggedIn(): boolean {
    return true;
  }

  getUsername(): string {
    return this.username;
  }

  getUserRoles(): string[] {
    return [this.role];
  }

  isUserInRole(role: string): boolean {
    return role === this.role;
  }

  async logout(): Promise<void> {
    location.reload();
  }
}

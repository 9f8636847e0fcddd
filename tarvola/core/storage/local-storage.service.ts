/*
 * Reads and writes local storage under keys that begin with the user's name. The prefix is worked
 * out anew on each call, so the same key leads to another entry once somebody else is signed in.
 * Reading gives back the raw text, and only the table columns are parsed here.
 */
import { inject, Injectable } from '@angular/core';
import { AuthService } from '../auth/auth.service';
import { checkLocalStorageVersion, localStorageVersion } from './storage-version';

/** Local storage, with each user's values kept apart by a key prefix. */
@Injectable({ providedIn: 'root' })
export class LocalStorageService {
  readonly version = localStorageVersion;
  private readonly keycloakService = inject(AuthService);

  constructor() {
    // Done on creation, so that emptying an old layout cannot take values that this service has
    // just written.
    checkLocalStorageVersion();
  }

  set(key: string, value: unknown, asJson = true): void {
    localStorage.setItem(this.getUsername() + key, asJson ? JSON.stringify(value) : String(value));
  }

  /** The stored text, not parsed. */
  get(key: string): string | null {
    return localStorage.getItem(this.getUsername() + key);
  }

  remove(key: string): void {
    localStorage.removeItem(this.getUsername() + key);
  }

  setDatatableColumns(tableId: string, columns: unknown): void {
    this.set(`columns-${tableId}`, columns);
  }

  getDatatableColumns<Columns = unknown>(tableId: string): Columns | undefined {
    const text = this.get(`columns-${tableId}`);
    return text ? JSON.parse(text) : undefined;
  }

  /** The prefix of this user's keys. */
  getUsername(): string {
    try {
      return `${this.keycloakService.getUsername()}_`;
    } catch (error) {
      console.error(error);
      // Without a name the values still get stored, but under one prefix shared by everybody for
      // whom the lookup fails.
      return 'unknown_';
    }
  }
}

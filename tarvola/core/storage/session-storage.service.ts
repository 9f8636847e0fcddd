/*
 * Wraps session storage, writing values as JSON unless told otherwise. Keys are used as given,
 * without a user prefix.
 */
import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class SessionStorageService {
  set(key: string, value: unknown, asJson = true): void {
    sessionStorage.setItem(key, asJson ? JSON.stringify(value) : String(value));
  }

  get(key: string): string | null {
    return sessionStorage.getItem(key);
  }

  /** Null for a missing key, nothing for a text that is not JSON. */
  getParsed<Value = unknown>(key: string): Value | null | undefined {
    try {
      // The text 'null' stands in for a missing key, so that it parses to null and does not end up
      // in the `catch`.
      return JSON.parse(this.get(key) ?? 'null');
    } catch (error) {
      console.error('Error parsing stored value', error);
      return undefined;
    }
  }

  remove(key: string): void {
    sessionStorage.removeItem(key);
  }

  clear(): void {
    sessionStorage.clear();
  }
}

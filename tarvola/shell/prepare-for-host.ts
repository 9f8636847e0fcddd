import { noop } from 'rxjs';
import { desktopInterceptor } from './bridge/desktop-interceptor';
import type { Environment } from './environment/environment.types';
import { installPhoneGlobals } from './phone/phone-globals';
import { checkLocalStorageVersion, currentlyLoggedInUserKey } from './storage/storage-version';

/** Fits the page to its host, before the application loads. */
export function prepareForHost({ production, useAuthInterceptor, username, desktop, mobile }: Environment): void {
  if (mobile) {
    console.info('Phone bootstrap started');
    installPhoneGlobals(globalThis);
  }

  // Left to its first use, this check would wipe the name that is stored below.
  checkLocalStorageVersion();
  if (!production && useAuthInterceptor && localStorage.getItem(currentlyLoggedInUserKey) === null) {
    localStorage.setItem(currentlyLoggedInUserKey, username);
  }

  if (desktop || mobile) desktopInterceptor.init();
  globalThis.desktop?.user.get().subscribe({
    next: (user) => user?.email && localStorage.setItem(currentlyLoggedInUserKey, user.email),
    error: noop,
  });
}

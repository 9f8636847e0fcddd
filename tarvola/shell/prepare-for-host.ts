import { noop } from 'rxjs';
import { desktopInterceptor } from '#web/core/bridge/desktop-interceptor';
import type { Environment } from '#web/core/environment/environment.types';
import { checkLocalStorageVersion, currentlyLoggedInUserKey } from '#web/core/storage/storage-version';
import { installPhoneGlobals } from './phone/phone-globals';

/** Fits the page to its host, before the application starts. No module may use the bridges as it loads. */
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

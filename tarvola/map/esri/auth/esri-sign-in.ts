import { environment } from '#web/core/environment/environment';
import type { SessionStorageService } from '#web/core/storage/session-storage.service';
import { memberOf } from '#web/shared/objects/member-of';

/** Session key of the random value that is sent with the sign-in and compared on return. */
export const esriOAuthStateKey = 'esri-oauth-state';

/** Session key of the path and query of the page that the browser left for the sign-in. */
export const esriOAuthReturnUrlKey = 'esri-oauth-return-url';

/** Reads and forgets the address to which the sign-in returns. */
export function consumeReturnUrl(storage: SessionStorageService): string | undefined {
  const address = storage.getParsed<string>(esriOAuthReturnUrlKey);
  storage.remove(esriOAuthReturnUrlKey);
  return address || undefined;
}

export function esriRedirectUri(): string {
  return environment.desktop ? 'tarvola://esri-callback' : `${location.origin}/esri-callback`;
}

export function esriDateToMillis(date: string | null | undefined): number | undefined {
  return date == null ? undefined : Date.parse(date);
}

/** The HTTP status of a failed request, whether it came over REST or as a shell's error text. */
export function errorHttpStatus(error: unknown): number | undefined {
  const cause = memberOf(error, 'error');
  const status = memberOf(error, 'status') ?? memberOf(cause, 'status');
  if (typeof status === 'number') return status;
  const message = memberOf(cause, 'message') ?? memberOf(error, 'message') ?? error;
  const digits = typeof message === 'string' ? /Status:\s*(\d{3})\b/.exec(message)?.[1] : undefined;
  return digits === undefined ? undefined : Number(digits);
}

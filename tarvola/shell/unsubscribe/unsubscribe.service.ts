/*
 * Judges an unsubscribe token in the browser and sends it to the backend. `evaluateToken` decodes
 * the part before the first dot and checks its fields and expiry, without a request. `unsubscribe`
 * posts the token as given and turns both success and HTTP errors into a result value, so
 * subscribers need no error handler for a refused request.
 */
import { HttpBackend, HttpClient, type HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import { BACKEND_HOST } from '#web/core/environment/hosts';
import { memberOf } from '#web/shared/objects/member-of';

export interface UnsubscribeTokenPayload {
  /** The recipient of the e-mails. */
  rv: string;
  /** Seconds or milliseconds since 1970. */
  exp: number;
  /** The device that triggered the e-mails. */
  collar?: string;
}

export type TokenEvaluation =
  { status: 'invalid-token' | 'expired' } | { status: 'valid'; payload: UnsubscribeTokenPayload };
export type UnsubscribeScope = 'ALL' | 'COLLAR';
export type UnsubscribeFailure = 'invalid' | 'expired' | 'disabled' | 'unknown';
export type UnsubscribeResult = { status: 'ok' } | { status: 'error'; reason: UnsubscribeFailure };

/**
 * Tells the two units of `exp` apart: 1_700_000_000 is below it and is multiplied by 1000, while
 * 1_700_000_000_000 is taken as it is. Both mean the same moment.
 */
const leastMilliseconds = 1_000_000_000_000;
const failuresByStatus: Partial<Record<number, UnsubscribeFailure>> = {
  400: 'invalid',
  410: 'expired',
  503: 'disabled',
};

/** Takes standard and URL-safe base64. */
function decodeSegment(segment: string): unknown {
  try {
    // `atob` gives one character per byte, so the bytes go through `TextDecoder` before parsing;
    // otherwise "é", two bytes in UTF-8, would come out as two characters.
    const binary = atob(segment.replaceAll('-', '+').replaceAll('_', '/'));
    return JSON.parse(new TextDecoder().decode(Uint8Array.from(binary, (character) => character.charCodeAt(0))));
  } catch {
    return undefined;
  }
}

function deviceText(collar: unknown): string | undefined {
  // The number 12 becomes "12"; 1.5, -1 and an empty text count as no device, which leaves the
  // token valid.
  if (typeof collar === 'number') return Number.isInteger(collar) && collar >= 0 ? String(collar) : undefined;
  return typeof collar === 'string' && collar ? collar : undefined;
}

@Injectable({ providedIn: 'root' })
export class UnsubscribeService {
  // Past the interceptors: the request must carry no sign-in and cause no notice.
  private readonly http = new HttpClient(inject(HttpBackend));
  private readonly host = inject(BACKEND_HOST);

  /** Reads the token for display only; its signature is the backend's to check. */
  evaluateToken(token: string): TokenEvaluation {
    const content = decodeSegment(token.trim().split('.')[0]);
    const [rv, exp, collar] = ['rv', 'exp', 'collar'].map((field) => memberOf(content, field));
    if (typeof rv !== 'string' || !rv || typeof exp !== 'number' || !Number.isFinite(exp)) {
      return { status: 'invalid-token' };
    }
    if ((exp < leastMilliseconds ? exp * 1000 : exp) <= Date.now()) return { status: 'expired' };
    return { status: 'valid', payload: { rv, exp, collar: deviceText(collar) } };
  }

  unsubscribe(token: string, scope: UnsubscribeScope): Observable<UnsubscribeResult> {
    // Nothing is sent before someone subscribes, and each subscription sends again. The body is
    // read as text, since an answer that is not JSON would otherwise turn a success into an error.
    // A status outside the table, such as 0 for a failed connection, gives "unknown".
    return this.http
      .post(`${this.host}/notification-service/unsubscribe`, { token, scope }, { responseType: 'text' })
      .pipe(
        map((): UnsubscribeResult => ({ status: 'ok' })),
        catchError(({ status }: HttpErrorResponse) =>
          of<UnsubscribeResult>({ status: 'error', reason: failuresByStatus[status] ?? 'unknown' }),
        ),
      );
  }
}

/*
 * Makes the JSON requests to ArcGIS and turns each kind of failure into an error with a text for
 * the user. `requestJson` is a single attempt, and `fetchJson` adds the retries around it. Tokens
 * travel in the address, so a retry rewrites the address. The type of the error steers the flow:
 * an `EsriAuthRequiredError` leads to a retry, other errors go straight to the caller.
 */
import { inject, Injectable } from '@angular/core';
import { memberOf } from '#web/shared/objects/member-of';
import { EsriAccessTokenService } from '../auth/esri-access-token.service';
import { EsriAuthService } from '../auth/esri-auth.service';
import { isTokenRejection, mayReceiveToken, tokenWithheldText } from '../auth/token-recipients';
import { EsriAuthRequiredError } from './portal-types';
import { withToken } from './service-address';

const sessionEndedText = 'Your ArcGIS session is no longer valid. Please sign in to ArcGIS again.';
const signInNeededText = 'This feature layer requires an ArcGIS account. Please sign in to ArcGIS and try again.';

/** JSON requests that go from the page straight to ArcGIS. */
@Injectable({ providedIn: 'root' })
export class EsriRequestsService {
  private readonly auth = inject(EsriAuthService);
  private readonly tokens = inject(EsriAccessTokenService);

  /** The user's token, if there is one and the address may have it. */
  async optionalToken(address: string): Promise<string | undefined> {
    if (!this.auth.isAuthenticated() || !mayReceiveToken(address)) return undefined;
    // A failed or empty token counts as none, so the caller can still try without one.
    return (await this.tokens.token().catch(() => undefined)) || undefined;
  }

  /** When a signed-in user is turned away, tries once with a fresh token and then once without any. */
  async fetchJson<Answer>(address: string): Promise<Answer> {
    try {
      return await this.requestJson<Answer>(address);
    } catch (error) {
      // A new token cures neither a network failure nor a wrong address, and a signed-out user has
      // none to renew.
      if (!(error instanceof EsriAuthRequiredError) || !this.auth.isAuthenticated()) throw error;
    }
    // Has to come before the next line, which could otherwise get the refused token again.
    this.tokens.invalidate();
    const token = await this.optionalToken(address);
    // Strips the old token from the address, as a bad one can get even a public layer refused. Any
    // failure of the second try leads here, and the error of this last try is the one thrown.
    const anonymously = () => this.requestJson<Answer>(withToken(address, undefined));
    return token ? this.requestJson<Answer>(withToken(address, token)).catch(anonymously) : anonymously();
  }

  async requestJson<Answer>(address: string): Promise<Answer> {
    const response = await fetch(address, { credentials: 'omit' });
    // An answer that is no JSON becomes undefined, so that the status can still explain the
    // failure below.
    const body: Answer | undefined = await response.json().catch(() => undefined);
    // ArcGIS sends most of its failures with status 200.
    const failure = memberOf(body, 'error');
    // An error in the body outranks the status: code 499 with status 200 is a refusal, while
    // status 401 counts only when the body names no error.
    if (failure ? isTokenRejection(memberOf(failure, 'code')) : response.status === 401) throw this.refusal(address);
    if (failure) throw new Error(String(memberOf(failure, 'message') || 'Esri request failed'));
    if (!response.ok) throw new Error(`Esri request failed (${response.status})`);
    if (!body) throw new Error('The answer is not that of an ArcGIS service');
    return body;
  }

  private refusal(address: string): Error {
    // A plain error, so `fetchJson` does not try again for a host that may not have the token.
    if (!mayReceiveToken(address)) return new Error(tokenWithheldText);
    return new EsriAuthRequiredError(this.auth.isAuthenticated() ? sessionEndedText : signInNeededText);
  }
}

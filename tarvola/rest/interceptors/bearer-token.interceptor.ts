/*
 * Decides whether a request needs an access token, prepares the token, sends the request with it
 * and tries once more after a 401. Preparation is part of the repeated stream, so the second
 * attempt reads the token again instead of reusing the old header.
 */
import { HttpErrorResponse, type HttpInterceptorFn, type HttpRequest, HttpStatusCode } from '@angular/common/http';
import { inject } from '@angular/core';
import { defer, retry, switchMap } from 'rxjs';
import { AuthService, type BearerAuthService, type ExcludedUrl, supportsBearer } from '#web/core/auth/auth.service';

export function matchesExcludedUrl(
  { method, url }: HttpRequest<unknown>,
  { urlPattern, httpMethods }: ExcludedUrl,
): boolean {
  // A missing or empty method list covers all methods. Listed names have to be in upper case, as
  // the request's method is.
  const coversMethod = !httpMethods?.length || httpMethods.join().includes(method.toUpperCase());
  return coversMethod && urlPattern.test(url);
}

function needsToken(auth: BearerAuthService, request: HttpRequest<unknown>): boolean {
  return (
    auth.enableBearerInterceptor &&
    auth.shouldAddToken(request) &&
    !auth.excludedUrls.some((entry) => matchesExcludedUrl(request, entry))
  );
}

async function prepareToken(auth: BearerAuthService, request: HttpRequest<unknown>): Promise<void> {
  // Read before the refresh, so that the sign-in below depends on the state in which the request
  // arrived.
  const wasLoggedIn = auth.isLoggedIn();
  if (auth.shouldUpdateToken(request)) {
    await auth.updateToken();
  }
  if (!wasLoggedIn) {
    // If this or the refresh fails, the rejection ends the stream before anything is sent.
    await auth.login({ prompt: 'none' });
  }
}

/** Adds a fresh access token. The fixed user has none, so its requests pass untouched. */
export const bearerTokenInterceptor: HttpInterceptorFn = (request, next) => {
  const auth = inject(AuthService);
  if (!supportsBearer(auth) || !needsToken(auth, request)) {
    return next(request);
  }
  /** The cloud can end a session before the token's time is up. */
  const renewToken = async (error: unknown) => {
    // Throwing here makes `retry` give up, so other failures, including those of the preparation,
    // reach the caller at once.
    if (!(error instanceof HttpErrorResponse) || error.status !== HttpStatusCode.Unauthorized) throw error;
    // If renewal fails, the caller gets the original 401 and not the renewal's error. The sign-in
    // starts only when the token has really expired, so an unreachable identity server does not
    // take the user off the page.
    await auth.updateToken(true).catch(() => {
      if (auth.isTokenExpired()) void auth.login();
      throw error;
    });
  };
  // `defer` calls `prepareToken` on each subscription, and `retry` subscribes again once
  // `renewToken` resolves. With a count of 1, a second 401 goes straight to the caller.
  return defer(() => prepareToken(auth, request)).pipe(
    switchMap(() => auth.addTokenToHeader(request.headers)),
    switchMap((headers) => next(request.clone({ headers }))),
    retry({ count: 1, delay: renewToken }),
  );
};

import type { HttpInterceptorFn, HttpRequest } from '@angular/common/http';
import { ignoreElements, Subject, takeUntil, tap, timeout } from 'rxjs';

const timeLimit = 40_000;

/** Events travel in large portions, which may take the cloud longer. */
const unlimitedPaths = /^\/(web\/events|uploadCollector)\//;

/** Each sign of life starts every request's time anew: on a slow link, one may only be waiting behind the others. */
const signsOfLife = new Subject<unknown>();
const silence = signsOfLife.pipe(timeout(timeLimit), ignoreElements());

/** Files take as long as the line needs, and the browser does not tell how far they are. */
const isUnlimited = ({ url, body }: HttpRequest<unknown>) => unlimitedPaths.test(url) || body instanceof FormData;

/** Gives up requests that are never answered. It has to see the address before the backend host is put in front. */
export const timeLimitInterceptor: HttpInterceptorFn = (request, next) =>
  isUnlimited(request)
    ? next(request)
    : next(request.clone({ reportDownloadProgress: true })).pipe(
        tap((event) => signsOfLife.next(event)),
        takeUntil(silence),
      );

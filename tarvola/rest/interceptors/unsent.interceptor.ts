import { HttpContext, HttpContextToken, type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { of } from 'rxjs';
import type { TrailingArguments } from '../frame/api-base.service';

const isUnsent = new HttpContextToken(() => false);

/** The trailing arguments of a write that would change nothing. It ends in the usual notice, but is never sent. */
export const unsent: TrailingArguments<'body'> = ['body', false, { context: new HttpContext().set(isUnsent, true) }];

/** Has to come after the interceptor that shows the notices. */
export const unsentInterceptor: HttpInterceptorFn = (request, next) =>
  request.context.get(isUnsent) ? of(new HttpResponse({ status: 200, body: request.body })) : next(request);

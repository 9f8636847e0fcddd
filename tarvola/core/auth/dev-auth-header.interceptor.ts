import type { HttpInterceptorFn } from '@angular/common/http';
import { environment } from '../environment/environment';

/** Names the fixed user, in the builds that have one. */
export const devAuthHeaderInterceptor: HttpInterceptorFn = (request, next) => {
  if (!environment.useAuthInterceptor) return next(request);
  const setHeaders = { 'x-forwarded-user': environment.username, 'x-forwarded-groups': 'ROLE_USER' };
  return next(request.clone({ setHeaders }));
};

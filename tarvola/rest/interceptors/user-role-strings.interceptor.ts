import type { HttpInterceptorFn } from '@angular/common/http';

/** Asks the backend for the current names of the share roles. */
export const userRoleStringsInterceptor: HttpInterceptorFn = (request, next) =>
  next(request.clone({ setHeaders: { 'use-new-user-role-strings': 'true' } }));

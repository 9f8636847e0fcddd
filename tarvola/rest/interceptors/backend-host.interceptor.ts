/*
 * Puts the backend host in front of a request's address unless the address starts with one of the
 * exempt prefixes. The prefixes combine fixed ones with the configured base paths of two packages,
 * read anew for each request.
 */
import type { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { BACKEND_HOST } from '#web/core/environment/hosts';
import { dataMovePackage } from '../data-move/package';
import { basePathOf } from '../frame/api-package';
import { invoicingPackage } from '../invoicing/package';

/** Sends relative addresses to the backend, except our own assets and the two back-office services. */
export const backendHostInterceptor: HttpInterceptorFn = (request, next) => {
  const host = inject(BACKEND_HOST, { optional: true });
  const backOffice = [invoicingPackage, dataMovePackage].map(({ BASE_PATH }) =>
    basePathOf(inject(BASE_PATH, { optional: true })),
  );
  // Unset base paths are skipped first, since every address starts with an empty string and would
  // then stay as it is.
  const staysAsItIs = ['/assets', 'https://', 'http://', ...backOffice].some(
    (prefix) => prefix && request.url.startsWith(prefix),
  );
  return next(!host || staysAsItIs ? request : request.clone({ url: host + request.url }));
};

import { HttpContext, HttpContextToken, type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { TrailingArguments } from '../frame/api-base.service';
import { apiOperationMessages } from '../notices/api-operation-messages';
import { showHttpErrorSnackbar } from '../notices/show-http-error-snackbar';
import { findApiOperation } from '../registry/find-api-operation';

const beginsChange = new HttpContextToken(() => false);

/** The trailing arguments of a read that a change begins with. The user waits for it, so no failure goes without a word. */
export const beforeChange: TrailingArguments<'body'> = [
  'body',
  false,
  { context: new HttpContext().set(beginsChange, true) },
];

/** Reports the outcome of REST calls. It has to see the address before the backend host is put in front. */
export const apiOperationSnackbarInterceptor: HttpInterceptorFn = (request, next) => {
  const snackbar = inject(SnackbarService);
  return next(request).pipe(
    tap({
      next: (event) => {
        const operation = event instanceof HttpResponse && event.ok ? findApiOperation(request) : undefined;
        const success = operation && apiOperationMessages[operation.name]?.success;
        if (success) {
          snackbar.success(success);
        }
      },
      error: (error: unknown) =>
        showHttpErrorSnackbar(
          error,
          snackbar,
          request.context.get(beginsChange) ? undefined : findApiOperation(request),
        ),
    }),
  );
};

import { type HttpInterceptorFn, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { apiOperationMessages } from '../notices/api-operation-messages';
import { showHttpErrorSnackbar } from '../notices/show-http-error-snackbar';
import { findApiOperation } from '../registry/find-api-operation';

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
      error: (error: unknown) => showHttpErrorSnackbar(error, snackbar, findApiOperation(request)),
    }),
  );
};

/*
 * Turns a failed request into one error notice or none. The operation's rule in
 * `apiOperationMessages` chooses the text, and the two sentinels are resolved here: one to a text
 * for the HTTP status, the other to silence. A timeout is worded before any rule is asked.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TimeoutError } from 'rxjs';
import type { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { ApiOperation } from '../registry/api-operations';
import { apiOperationMessages, NO_NOTICE, STATUS_NOTICE } from './api-operation-messages';

const unknownError = 'An unknown error occurred.';

const statusTexts = new Map([
  [400, 'Bad request error.'],
  [401, 'Unauthorized request.'],
  [403, "You don't have the required permissions."],
  [404, 'Resource not found.'],
  [422, 'Invalid data provided.'],
  ...[500, 501, 502, 503].map((status) => [status, 'Internal server error.'] as const),
  [-1, 'You appear to be offline.'],
  [0, 'CORS issue.'],
]);

function errorText(error: unknown, operation?: ApiOperation): string {
  if (error instanceof TimeoutError) {
    return 'Request timeout error.';
  }
  // A failed token refresh arrives here too; it has neither status nor body.
  const response = error instanceof HttpErrorResponse ? error : undefined;
  // `NaN` is no key of `statusTexts`, so without a rule's own wording such an error reads as
  // unknown.
  const status = response?.status ?? NaN;
  const message: unknown = response?.error?.message;
  const rule = operation && apiOperationMessages[operation.name]?.error;
  // With no rule, `??` supplies `STATUS_NOTICE`: a 404 then reads "Resource not found.", and a
  // 409, which has no entry, reads as unknown.
  const text = rule?.(message ? String(message) : unknownError, status) ?? STATUS_NOTICE;
  return text === STATUS_NOTICE ? (statusTexts.get(status) ?? unknownError) : text;
}

/** Shows at most one notice: the operation's own wording where it has one, else that of the status. */
export function showHttpErrorSnackbar(
  error: unknown,
  snackbar: Pick<SnackbarService, 'error'>,
  operation?: ApiOperation,
): void {
  const text = errorText(error, operation);
  if (text !== NO_NOTICE) {
    snackbar.error(text);
  }
}

import { inject } from '@angular/core';
import { EMPTY, filter, type Observable, switchMap, timer } from 'rxjs';
import { DesktopService } from '#web/core/desktop/desktop.service';
import { isFinal } from '#web/core/requests/failure-message';

const pauseMilliseconds = 5000;

/**
 * For `catchError`: repeats the request after a pause, if that can help. What failed for good, or offline, completes.
 * Create it in an injection context.
 */
export function askingAgain() {
  const desktop = inject(DesktopService);
  return <Answer>(failure: unknown, request: Observable<Answer>): Observable<Answer> =>
    (isFinal(failure) ? EMPTY : timer(pauseMilliseconds)).pipe(
      filter(() => !desktop.isShellOffline()),
      switchMap(() => request),
    );
}

import type { WritableSignal } from '@angular/core';
import { finalize, type Observable, tap } from 'rxjs';
import { runNow } from './run-now';

/**
 * Handles the answer and keeps the flag up until the request has ended, however it ends. For actions: what is loaded to be
 * shown is a `reloadable`.
 */
export function loadInto<Answer>(
  request: Observable<Answer>,
  store: (answer: Answer) => void,
  isLoading: WritableSignal<boolean>,
): void {
  isLoading.set(true);
  runNow(
    request.pipe(
      tap(store),
      finalize(() => isLoading.set(false)),
    ),
  );
}

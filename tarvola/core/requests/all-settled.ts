import { catchError, defaultIfEmpty, forkJoin, map, type Observable, of } from 'rxjs';

/** Sends the requests together, waits for every one of them, and tells whether all succeeded. */
export function allSettled(requests: readonly Observable<unknown>[]): Observable<boolean> {
  const outcomes = requests.map((request) =>
    request.pipe(
      map(() => true),
      catchError(() => of(false)),
    ),
  );
  return forkJoin(outcomes).pipe(
    map((successes) => successes.every(Boolean)),
    defaultIfEmpty(true),
  );
}

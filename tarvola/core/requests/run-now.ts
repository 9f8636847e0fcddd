import { AsyncSubject, type Observable } from 'rxjs';

/**
 * Starts a request whether or not anybody waits for it, and keeps its outcome for those who do. A failure that nobody
 * asks for is dropped: the road has shown its notice.
 */
export function runNow<Answer>(request: Observable<Answer>): Observable<Answer> {
  const outcome = new AsyncSubject<Answer>();
  request.subscribe(outcome);
  return outcome.asObservable();
}

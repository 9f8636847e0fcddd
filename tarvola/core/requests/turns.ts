import { catchError, concat, defer, EMPTY, ignoreElements, type Observable } from 'rxjs';
import { runNow } from './run-now';

/**
 * Lets the changes of one record wait for each other. Records are sent whole, so a change that did not start from what the
 * last one has left would undo it.
 */
export class Turns {
  private readonly last = new Map<number | string, Observable<unknown>>();

  /** Starts the change at once, or when the earlier ones of the record are through, also if they have failed. */
  take<Answer>(id: number | string, change: () => Observable<Answer>): Observable<Answer> {
    const earlier = this.last.get(id) ?? EMPTY;
    const settled = earlier.pipe(
      ignoreElements(),
      catchError(() => EMPTY),
    );
    const turn = runNow(concat(settled, defer(change)));
    this.last.set(id, turn);
    const forget = () => {
      if (this.last.get(id) === turn) this.last.delete(id);
    };
    turn.subscribe({ complete: forget, error: forget });
    return turn;
  }
}

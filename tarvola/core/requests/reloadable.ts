import { computed, type Signal, signal, untracked, type ValueEqualityFn, type WritableSignal } from '@angular/core';
import { AsyncSubject, defer, type Observable, type Subscription, take } from 'rxjs';

/**
 * What a request brings and the user's changes alter. A late answer never replaces anything newer: of several loads only
 * the newest counts, and one that is under way when the value is set is repeated. A failed load leaves what is there.
 */
export interface Reloadable<Value> extends WritableSignal<Value> {
  readonly isLoading: Signal<boolean>;
  /** Starts at once. The outcome is that of the newest load, should another one follow before this is through. */
  load(): Observable<Value>;
  /** Drops a load that is under way. */
  stop(): void;
}

/** Of a value that starts as nothing. A page may wait for it, but a reload must not take away what is there. */
export function isFirstLoad(value: Reloadable<unknown>): boolean {
  return value.isLoading() && value() === undefined;
}

/** An answer that is `equal` leaves the value as it is. */
export function reloadable<Value>(
  request: () => Observable<Value>,
  initial: Value,
  equal?: ValueEqualityFn<Value>,
): Reloadable<Value> {
  const value = signal(initial, { equal });
  const store = value.set;
  const outcome = signal<AsyncSubject<Value> | undefined>(undefined);
  const isLoading = computed(() => outcome() !== undefined);
  let running: Subscription | undefined;

  const load = () => {
    const result = untracked(outcome) ?? new AsyncSubject<Value>();
    running?.unsubscribe();
    outcome.set(result);
    running = untracked(() =>
      defer(request)
        .pipe(take(1))
        .subscribe({
          next: (answer) => {
            store(answer);
            result.next(answer);
          },
          error: (failure: unknown) => {
            outcome.set(undefined);
            result.error(failure);
          },
          complete: end,
        }),
    );
    return result.asObservable();
  };
  const end = () => {
    const result = untracked(outcome);
    outcome.set(undefined);
    result?.complete();
  };
  const set = (changed: Value) => {
    store(changed);
    if (untracked(isLoading)) load();
  };

  return Object.assign(value, {
    set,
    update: (change: (current: Value) => Value) => set(change(untracked(value))),
    isLoading,
    load,
    stop: () => {
      running?.unsubscribe();
      end();
    },
  });
}

import { computed, effect, type Signal, signal, untracked, type ValueEqualityFn } from '@angular/core';
import { catchError, EMPTY, type Observable, of, tap } from 'rxjs';
import { isSameData } from './is-same-data';
import { type Reloadable, reloadable } from './reloadable';

interface LoadedValueOptions<Params, Value> {
  /** New ones that differ in their `version` alone ask for the same thing again. */
  params: Signal<Params | undefined>;
  load: (params: Params) => Observable<Value>;
  /** The value without parameters, and once the load of another thing has failed. */
  empty: Value;
  /** For what describes one item, and must not be taken for the next item's while that loads. */
  clearWhileLoading?: boolean;
  /** An equal answer leaves the value as it is. */
  equal?: ValueEqualityFn<Value>;
}

/** A value that is loaded again whenever its parameters change. */
export class LoadedValue<Params extends object, Value> {
  readonly value: Reloadable<Value>;
  readonly isLoading = computed(() => {
    const params = this.options.params();
    return params !== undefined && (params !== this.requested() || this.value.isLoading());
  });

  private readonly requested = signal<Params | undefined>(undefined);
  /** What the value is about. */
  private shown?: Params;

  constructor(private readonly options: LoadedValueOptions<Params, Value>) {
    this.value = reloadable(() => this.request(), options.empty, options.equal);
    effect((onCleanup) => {
      const params = options.params();
      untracked(() => this.follow(params));
      onCleanup(() => this.value.stop());
    });
  }

  /** For a page that is about to ask for something else. */
  clear(): void {
    this.value.stop();
    this.value.set(this.options.empty);
  }

  private follow(params: Params | undefined): void {
    this.requested.set(params);
    if (params === undefined || (this.options.clearWhileLoading && !this.isShown(params))) this.clear();
    if (params !== undefined) this.value.load();
  }

  private request(): Observable<Value> {
    const params = this.requested();
    if (params === undefined) return EMPTY;
    return this.options.load(params).pipe(
      catchError(() => (this.isShown(params) ? EMPTY : of(this.options.empty))),
      tap(() => (this.shown = params)),
    );
  }

  private isShown(params: Params): boolean {
    return isSameData({ ...params, version: 0 }, { ...this.shown, version: 0 });
  }
}

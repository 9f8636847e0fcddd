import {
  computed,
  effect,
  type Signal,
  signal,
  untracked,
  type ValueEqualityFn,
  type WritableSignal,
} from '@angular/core';
import { defer, finalize, type Observable, take } from 'rxjs';

interface LoadedValueOptions<Params, Value> {
  params: Signal<Params | undefined>;
  load: (params: Params) => Observable<Value>;
  /** The value without parameters and after a failure. */
  empty: Value;
  /** For what describes one item, and must not be taken for the next item's while that loads. */
  clearWhileLoading?: boolean;
  /** An equal answer leaves the value as it is. */
  equal?: ValueEqualityFn<Value>;
}

/** A value that is loaded again whenever its parameters change. Only the newest load counts. */
export class LoadedValue<Params, Value> {
  readonly value: WritableSignal<Value>;
  /** Why the last load failed, if it did. */
  readonly error = signal<unknown>(undefined);
  readonly isLoading = computed(() => this.load().params !== undefined && this.load() !== this.finished());

  private readonly reloads = signal(0);
  private readonly load = computed(() => ({ params: this.options.params(), reloads: this.reloads() }));
  private readonly finished = signal<object | undefined>(undefined);

  constructor(private readonly options: LoadedValueOptions<Params, Value>) {
    this.value = signal(options.empty, { equal: options.equal });
    effect((onCleanup) => {
      const load = this.load();
      const running = untracked(() => this.start(load.params, () => this.finished.set(load)));
      onCleanup(() => running?.unsubscribe());
    });
  }

  set(value: Value): void {
    this.value.set(value);
  }

  reload(): void {
    this.reloads.update((count) => count + 1);
  }

  private start(params: Params | undefined, onEnd: () => void) {
    const { load, empty, clearWhileLoading } = this.options;
    this.error.set(undefined);
    if (params === undefined || clearWhileLoading) this.value.set(empty);
    if (params === undefined) return undefined;

    return defer(() => load(params))
      .pipe(take(1), finalize(onEnd))
      .subscribe({
        next: (value) => this.value.set(value),
        error: (failure: unknown) => {
          this.value.set(empty);
          this.error.set(failure);
        },
      });
  }
}

import type { OutputRef, OutputRefSubscription } from '@angular/core';

/**
 * An output for what the user answers in a dialog. Those of `output()` fall silent with their component, but the row or
 * tile that has asked may be gone by the time of the answer: the data were loaded again, or the window was resized.
 */
export class AnswerOutput<Value> implements OutputRef<Value> {
  private readonly listeners: ((value: Value) => void)[] = [];

  /** The listener stays until nobody holds the output any more. */
  subscribe(listener: (value: Value) => void): OutputRefSubscription {
    this.listeners.push(listener);
    return { unsubscribe: () => undefined };
  }

  emit(value: Value): void {
    for (const listener of this.listeners) listener(value);
  }
}

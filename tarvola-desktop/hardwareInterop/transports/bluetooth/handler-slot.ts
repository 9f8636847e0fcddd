/** Holds one handler; setting another replaces it. */
export class HandlerSlot<Arguments extends unknown[] = []> {
  private handler?: (...args: Arguments) => unknown;

  /** Answers the function that empties the slot. */
  set(handler: (...args: Arguments) => unknown): () => void {
    this.handler = handler;
    return () => (this.handler = undefined);
  }

  call(...args: Arguments): void {
    this.handler?.(...args);
  }
}

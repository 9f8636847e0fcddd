/** Runs work one piece at a time, in the order of arrival. A failure concerns only its own caller. */
export class Lock {
  private tail: Promise<unknown> = Promise.resolve();
  private holders = 0;

  get isFree(): boolean {
    return this.holders === 0;
  }

  run<Value>(work: () => Value | Promise<Value>): Promise<Value> {
    this.holders++;
    const result = this.tail.then(work).finally(() => this.holders--);
    this.tail = result.catch(() => undefined);
    return result;
  }
}

/** Stops waiting after a time, and fails then with the text. The work itself goes on. */
export function within<Value>(milliseconds: number, work: Promise<Value>, failure = 'timeout'): Promise<Value> {
  const { promise: expiry, reject } = Promise.withResolvers<never>();
  const timer = setTimeout(reject, milliseconds, failure);
  return Promise.race([work, expiry]).finally(() => clearTimeout(timer));
}

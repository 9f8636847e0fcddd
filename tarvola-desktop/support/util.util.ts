/** A promise that someone else completes. */
export interface Deferred<Value> {
  promise: Promise<Value>;
  resolve: () => void;
}

export class UtilUtil {
  static emptyFunction(): () => undefined {
    return () => undefined;
  }

  static emptyAsyncFunction(): () => Promise<undefined> {
    return async () => undefined;
  }

  /** `resolve` runs `before`, completes the promise with the value and runs `after`, all before any waiter resumes. */
  static promise(after?: () => void): Deferred<void>;
  static promise<Value>(after: (() => void) | undefined, value: Value, before?: () => void): Deferred<Value>;
  static promise(after?: () => void, value?: unknown, before?: () => void): Deferred<unknown> {
    const { promise, resolve } = Promise.withResolvers<unknown>();
    return {
      promise,
      resolve: () => {
        before?.();
        resolve(value);
        after?.();
      },
    };
  }
}

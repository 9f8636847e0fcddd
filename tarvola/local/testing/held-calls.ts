import { settle } from '#web/shared/testing/screen';

/** A channel's handler whose calls stay open until the test ends them, oldest first. */
export function heldCalls<Result>() {
  const open: { resolve(result: Result): void; reject(failure: Error): void }[] = [];
  return {
    handler: () => new Promise<Result>((resolve, reject) => open.push({ resolve, reject })),
    answer(result: Result): Promise<void> {
      open.shift()?.resolve(result);
      return settle();
    },
    fail(message: string): Promise<void> {
      open.shift()?.reject(new Error(message));
      return settle();
    },
  };
}

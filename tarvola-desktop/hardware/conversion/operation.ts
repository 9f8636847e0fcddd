import { AsyncLocalStorage } from 'node:async_hooks';
import { type DriverResult, ErrorKind } from '#desktop/hardwareInterop/contract/driver-result';
import type { DriverCall } from '../driver-call';

/** What the user cancels as one call: a driver call, and those by which its pipe then asks the device for more. */
export class Operation {
  private static readonly storage = new AsyncLocalStorage<Operation>();

  isCancelled = false;

  private running?: Pick<DriverCall, 'cancel'>;

  /** Runs a driver call as part of the operation that has led to it, if any. */
  static async call<Data>(call: DriverCall<Data>): Promise<DriverResult<Data>> {
    const operation = Operation.storage.getStore();
    if (operation?.isCancelled) return { failed: true, error: { kind: ErrorKind.Canceled } };
    if (operation) operation.running = call;
    // What the driver keeps running afterwards, and the device lists that it reports from there, are no part of this.
    return Operation.storage.exit(() => call.call());
  }

  run<Result>(work: () => Promise<Result>): Promise<Result> {
    return Operation.storage.run(this, work);
  }

  /** Ends the driver call that runs now, and lets none follow it. */
  cancel(): void {
    this.isCancelled = true;
    this.running?.cancel();
  }
}

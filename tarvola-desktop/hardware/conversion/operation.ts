import { AsyncLocalStorage } from 'node:async_hooks';
import { ErrorEnum } from '#common/error.enum';
import { type DriverResult, ErrorKind } from '#desktop/hardwareInterop/contract/driver-result';
import type { DriverCall } from '../driver-call';

/**
 * What the user cancels as one call: a driver call, and those by which its pipe then asks the device for more. It ends
 * once no driver call runs. What the pipe still does with the device's answer, such as an upload, goes on by itself.
 */
export class Operation {
  private static readonly storage = new AsyncLocalStorage<Operation>();

  isCancelled = false;

  private running?: Pick<DriverCall, 'cancel'>;
  private readonly cancelled = Promise.withResolvers<never>();

  /** Runs a driver call as part of the operation that has led to it, if any. */
  static async call<Data>(call: DriverCall<Data>): Promise<DriverResult<Data>> {
    const operation = Operation.storage.getStore();
    if (!operation) return call.call();
    if (operation.isCancelled) return { failed: true, error: { kind: ErrorKind.Canceled } };
    operation.running = call;
    // What the driver keeps running afterwards, and the device lists that it reports from there, are no part of this.
    const result = await Operation.storage.exit(() => call.call());
    operation.running = undefined;
    if (operation.isCancelled && !result.failed) operation.cancelled.reject(ErrorEnum.CANCEL);
    return result;
  }

  run<Result>(work: () => Promise<Result>): Promise<Result> {
    return Promise.race([Operation.storage.run(this, work), this.cancelled.promise]);
  }

  /** Ends the driver call that runs now, and lets none follow it. */
  cancel(): void {
    this.isCancelled = true;
    if (this.running) this.running.cancel();
    else this.cancelled.reject(ErrorEnum.CANCEL);
  }
}

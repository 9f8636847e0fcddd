import type { DriverResult } from '#desktop/hardwareInterop/contract/driver-result';
import type { DeviceStatus } from '#desktop/hardwareInterop/contract/records';

/** A device operation that is ready to run. `call` never rejects; a failure is part of its result. */
export interface DriverCall<Data = unknown> {
  call(): Promise<DriverResult<Data>>;
  cancel(): void;
  subscribeDeviceStatus(handler: (status: DeviceStatus) => void): unknown;
}

/** Turns the data of a successful driver call into the operation's answer. */
export type Pipe<Data, Result> = (data: Data) => Result | Promise<Result>;

/** A running operation. `cancel` never fails, and ends only when `result` has settled. */
export interface CallHandle<Result = void> {
  result: Promise<Result>;
  cancel(): Promise<void>;
}

export interface Subscription {
  unsubscribe(): void;
}

export type StatusHandler = (status: string) => void;
export type DownloadProgressHandler = (percent: number, amount: number, estimatedTimeLeftInSecs: number) => void;
export type FlashProgressHandler = (percent: number) => void;

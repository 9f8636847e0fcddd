import type { DriverResult } from '../contract/driver-result';
import type { DeviceStatus } from '../contract/records';
import { Events } from './events';

type Action = () => void;

export function runChain(chain: readonly Action[]): void {
  for (const action of chain) action();
}

/** What every handle on a driver call has. */
export class AccessCall {
  callID = 0;
  /** The call still ends by its own answer, which is then of the kind `Canceled`. */
  cancel: Action = () => undefined;
  protected readonly beforeExecute: Action[] = [];
  protected readonly afterExecute: Action[] = [];

  static Init<Call extends AccessCall>(call: Call, callID: number, cancel: Action): Call {
    return Object.assign(call, { callID, cancel });
  }

  doBefore(action: Action): void {
    this.beforeExecute.push(action);
  }

  doAfter(action: Action): void {
    this.afterExecute.push(action);
  }
}

/** A driver call that is ready to run. `call`, `cancel` and `subscribeDeviceStatus` can be used apart from it. */
export class DeviceAccess<Data = unknown> extends AccessCall {
  private inFlight?: Promise<DriverResult<Data>>;

  constructor(private readonly execution: () => Promise<DriverResult<Data>>) {
    super();
  }

  /** Starts the work, unless it is running already. */
  readonly call = (): Promise<DriverResult<Data>> => {
    if (!this.inFlight) {
      runChain(this.beforeExecute);
      this.inFlight = this.execution().finally(() => {
        this.inFlight = undefined;
        runChain(this.afterExecute);
      });
    }
    return this.inFlight;
  };

  /** The handler hears of the device exactly while the call runs. */
  readonly subscribeDeviceStatus = (handler: (status: DeviceStatus) => void): this => {
    let unsubscribe: Action | undefined;
    this.doBefore(() => (unsubscribe = Events.subscribeConnectionState(this, handler)));
    this.doAfter(() => unsubscribe?.());
    return this;
  };
}

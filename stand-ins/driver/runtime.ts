import { setTimeout as sleep } from 'node:timers/promises';
import type { Imports } from '#desktop/hardwareInterop/contract/driver-module';
import type { CallToken, Topic } from '#desktop/hardwareInterop/contract/driver-result';
import type { DeviceTarget } from '#desktop/hardwareInterop/contract/records';
import { Discovery } from './discovery';
import { DriverFailure, toDriverError } from './failure';

interface Token extends CallToken {
  target: DeviceTarget;
}

/** One run of an operation. */
export interface Call extends Token {
  notify(topic: Topic, message: object): void;
  /** Waits, and ends the operation here when it has been cancelled. */
  checkpoint(pause?: number): Promise<void>;
}

/** What the operations of the module share. */
export class Runtime {
  readonly discovery: Discovery;
  readonly settings = new Map<string, string>();
  private readonly cancelled = new Set<number>();
  private lastCallId = 0;

  constructor(readonly shell: Imports) {
    this.discovery = new Discovery(shell);
  }

  amount(key: string, fallback: number): number {
    return Number(this.settings.get(key) ?? fallback);
  }

  log(text: string): void {
    if (this.settings.get('LOGGING_ENABLED') === 'true') this.shell.LogEvent(text);
  }

  newToken(device: string): string {
    return JSON.stringify({ callID: ++this.lastCallId, target: JSON.parse(device) } satisfies Token);
  }

  cancel(callId: number): void {
    this.cancelled.add(callId);
  }

  /** Makes an export of the module from the work: it takes the token, and answers the result as text. */
  operation<Arguments extends unknown[]>(work: (call: Call, ...args: Arguments) => Promise<unknown>) {
    return async (token: string, ...args: Arguments): Promise<string> => {
      const call = this.begin(JSON.parse(token));
      try {
        return JSON.stringify({ failed: false, data: await work(call, ...args) });
      } catch (error) {
        return JSON.stringify({ failed: true, error: toDriverError(error) });
      } finally {
        this.cancelled.delete(call.callID);
      }
    };
  }

  private begin({ callID, target }: Token): Call {
    return {
      callID,
      target,
      notify: (topic, message) =>
        this.shell.NotifyEvent(JSON.stringify({ topic, callID, message: JSON.stringify(message) })),
      checkpoint: async (pause) => {
        if (pause) await sleep(pause);
        if (this.cancelled.has(callID)) throw new DriverFailure('canceled');
      },
    };
  }
}

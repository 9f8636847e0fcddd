import { printed } from '#desktop/support/failures/failure-text';
import { type CallToken, type DriverResult, ErrorKind } from '../contract/driver-result';
import type { DeviceTarget } from '../contract/records';
import { Assembly } from '../host/assembly';
import { AccessCall, DeviceAccess } from './device-access';
import type { Subscribe } from './events';
import { type Conversion, JSONConvert } from './json-convert';

/** Calls the module with the call's token, and answers what the module answers. */
export type ModuleOperation<Token = string> = (token: Token) => string | Promise<string>;

function shellFailure(name: string, error: unknown): DriverResult<never> {
  return {
    failed: true,
    error: { kind: ErrorKind.Shell, name, message: printed(error), userMessage: 'Internal Error' },
  };
}

function toResult<Data>(
  answer: string,
  convert: Conversion<Data>,
  onFailure?: Conversion<unknown>,
): DriverResult<Data> {
  try {
    const { failed, error, data } = JSONConvert.identity<DriverResult>(answer);
    if (!failed) return { failed, error, data: convert(data) };
    return onFailure && data != null ? { failed, error, data: onFailure(data) } : { failed, error };
  } catch (error) {
    return shellFailure('Parsing Exception', error);
  }
}

/** Builds driver calls. Each takes its token at once, which throws when no module is linked. */
export class Wrappers {
  static requestToken(device: DeviceTarget): CallToken {
    const token = Assembly.Internals.RequestCallID(JSONConvert.serialize(device));
    if (!token) throw new Error('The device driver module is not loaded');
    return JSONConvert.identity(token);
  }

  static createCall<Data>(
    device: DeviceTarget,
    operation: ModuleOperation<CallToken>,
    convert: Conversion<Data>,
    convertFailure?: Conversion<unknown>,
    token = Wrappers.requestToken(device),
  ): DeviceAccess<Data> {
    const access = new DeviceAccess<Data>(async () => {
      try {
        return toResult(await operation(token), convert, convertFailure);
      } catch (error) {
        return shellFailure('Unexpected Runtime Exception', error);
      }
    });
    return AccessCall.Init(access, token.callID, () => Assembly.Internals.CancelRequest(token.callID));
  }

  static any<Data = unknown>(
    device: DeviceTarget,
    operation: ModuleOperation,
    convert: Conversion<Data> = JSONConvert.identity,
  ): DeviceAccess<Data> {
    return Wrappers.createCall(device, (token) => operation(JSONConvert.serialize(token)), convert);
  }

  /** A call whose events reach the handler for as long as the module works on it. */
  static listening<Message>(
    device: DeviceTarget,
    subscribe: Subscribe<Message>,
    handler: (message: Message) => void,
    operation: ModuleOperation,
  ): DeviceAccess {
    const listen = async (token: CallToken) => {
      const unsubscribe = subscribe(token, handler);
      try {
        return await operation(JSONConvert.serialize(token));
      } finally {
        unsubscribe();
      }
    };
    return Wrappers.createCall(device, listen, JSONConvert.identity);
  }

  /** Repeats the operation until the handler answers "break", it fails or it is cancelled. */
  static asyncArray<Data>(
    device: DeviceTarget,
    operation: ModuleOperation,
    convert: Conversion<Data> | undefined,
    handler: (data: Data) => 'break' | void,
  ): DeviceAccess<undefined> {
    const step = Wrappers.any(device, operation, convert);
    let isCancelled = false;
    const access = new DeviceAccess<undefined>(async () => {
      while (!isCancelled) {
        const result = await step.call();
        if (result.failed && result.error?.kind !== ErrorKind.Canceled) return result;
        if (result.failed || handler(result.data) === 'break') break;
      }
      return { failed: false, data: undefined };
    });
    return AccessCall.Init(access, step.callID, () => {
      isCancelled = true;
      step.cancel();
    });
  }
}

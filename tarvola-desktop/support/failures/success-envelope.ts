import { ErrorEnum } from '#common/error.enum';
import { failureField, printed } from './failure-text';

/** What an operation with the success envelope returns in place of failing. */
export interface FailureResult {
  success: false;
  error: string;
}

export function toFailureResult(failure: unknown): FailureResult {
  const error =
    failureField(failure, 'message') || failureField(failure, 'code') || printed(failure ?? '') || ErrorEnum.NO_MESSAGE;
  return { success: false, error };
}

/**
 * Decorator: a failure of the operation is returned as a `FailureResult`. It compiles only on an operation whose
 * declared result admits one (`SuccessResult` or `Something | FailureResult`). Write it above all other decorators.
 */
export function success<Args extends unknown[], Result>(
  _target: object,
  _name: string,
  descriptor: TypedPropertyDescriptor<(...args: Args) => Promise<Result | FailureResult>>,
): void {
  const operation = descriptor.value;
  if (!operation) return;
  descriptor.value = async function (this: unknown, ...args) {
    try {
      return await operation.apply(this, args);
    } catch (failure) {
      return toFailureResult(failure);
    }
  };
}

import { ErrorEnum } from '#common/error.enum';
import { Lib } from '#desktop/support/lib';

/** A value of the wrong shape, such as a text in place of an id. */
export class ValidationError extends Error {
  override name = 'ValidationError';
}

function expectAll(values: readonly unknown[], expected: string, isValid: (value: unknown) => boolean): void {
  for (const value of values) {
    if (!isValid(value)) {
      throw new ValidationError(`expected ${expected}, received ${JSON.stringify(value)}`);
    }
  }
}

/** The plain access and input checks. Each returns when it passes and raises the reason when it does not. */
export class BasicCheck {
  static do(allowed: unknown, error: string): asserts allowed {
    if (!allowed) {
      throw error;
    }
  }

  static authorized(allowed: boolean): void {
    BasicCheck.do(allowed, ErrorEnum.UNAUTHORIZED);
  }

  /** Hands the value back, so that a lookup can be wrapped in it. */
  static found<Value>(value: Value): NonNullable<Value> {
    BasicCheck.do(value !== undefined && value !== null, ErrorEnum.NOT_FOUND);
    return value;
  }

  static input(...values: unknown[]): void {
    BasicCheck.do(
      values.every((value) => value != null),
      ErrorEnum.INVALID_INPUT,
    );
  }

  static id(id: unknown, allowZero = false): asserts id is number {
    BasicCheck.ids([BasicCheck.found(id)], allowZero);
  }

  static ids(ids: readonly unknown[], allowZero = false): void {
    const least = allowZero ? 0 : 1;
    expectAll([ids], 'a list', Array.isArray);
    expectAll(ids, `a whole number of at least ${least}`, (id) => Number.isSafeInteger(id) && Number(id) >= least);
  }

  static string(...values: unknown[]): void {
    expectAll(values, 'a text', (value) => typeof value === 'string');
  }

  static int(...values: unknown[]): void {
    expectAll(values, 'a whole number', Number.isSafeInteger);
  }

  /** Whether the address, or the record's, is that of the signed-in user, in whatever letter case. */
  static isOwn(value: string | { email?: string; userEmail?: string } | null | undefined): boolean {
    const email = typeof value === 'string' ? value : (value?.email ?? value?.userEmail);
    return Boolean(email) && email?.toLowerCase() === Lib.userEmail.toLowerCase();
  }
}

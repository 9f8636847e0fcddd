import { inWords } from '#common/request-failure';

/** A value's printed form; unlike `String` it also copes with records that have no prototype. */
export function printed(value: unknown): string {
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}

/** The field of a failure as text, or "" when the failure has no such text or number. */
export function failureField(failure: unknown, field: 'message' | 'code' | 'stack'): string {
  if (typeof failure !== 'object' || failure === null) return '';
  const value: unknown = Reflect.get(failure, field);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** The text form of any failure. */
export function errorMessage(failure: unknown): string {
  if (failure == null) return '';
  if (typeof failure !== 'object') return printed(failure);
  try {
    return failureField(failure, 'message') || (JSON.stringify(failure) ?? printed(failure));
  } catch {
    return printed(failure);
  }
}

/** What the user is told: the cloud's own words, if it has given any. */
export const cloudMessage = (failure: unknown): string => inWords(errorMessage(failure));

/**
 * The entry of a channel table. It is always null; only its type counts. For a request channel that is the signature
 * of the operation, with the plain result and no promise. For an event it is the signature of the listener.
 */
export function type<Signature extends (...args: never[]) => unknown>(): Signature | null {
  return null;
}

import { inWords, kindOfStatus, readRequestFailure, reasonOf } from '#common/request-failure';
import { memberOf } from '#web/shared/objects/member-of';

/** The failure's own text, without the request channel's prefix: for code that looks for a sign in it. */
export function failureText(failure: unknown): string {
  const texts = [memberOf(memberOf(failure, 'error'), 'message'), memberOf(failure, 'message'), failure];
  const text = texts.find((candidate) => typeof candidate === 'string') ?? '';
  return text.replace(/^Error invoking remote method '[^']*': /, '');
}

/** Only a REST failure has a status. */
export function isBadRequest(failure: unknown): boolean {
  return memberOf(failure, 'status') === 400;
}

const statusOf = (failure: unknown) => memberOf(failure, 'status') ?? readRequestFailure(failureText(failure))?.status;

/** Whether the same request would fail again: what it holds is unsound, or the user may not have what it asks for. */
export function isFinal(failure: unknown): boolean {
  const status = statusOf(failure);
  return status === 400 || status === 422 || isRefusal(failure);
}

/** Whether the user may not have what was asked for. Any other failure says nothing about that. */
export function isRefusal(failure: unknown): boolean {
  const status = statusOf(failure);
  return status === undefined
    ? /(^|: )(unauthorized|not found)$/.test(failureText(failure))
    : status === 403 || status === 404;
}

/** The cloud's own words, if it has given any: without what the shell puts around them. */
export function cloudReason(failure: unknown): string | undefined {
  const message = memberOf(memberOf(failure, 'error'), 'message');
  if (typeof message === 'string' && message) return message;
  return readRequestFailure(failureText(failure))?.message;
}

/** The text to show to the user, whoever it comes from. */
export function failureMessage(failure: unknown): string {
  const reason = cloudReason(failure);
  if (reason) return reason;
  const status = memberOf(failure, 'status');
  return typeof status === 'number'
    ? reasonOf({ kind: kindOfStatus(status) })
    : inWords(failureText(failure)).replace(/^Error: /, '');
}

import { memberOf } from '#web/shared/objects/member-of';

/** What the cloud said in the body of its answer, else the failure's own text without the request channel's prefix. */
export function failureMessage(failure: unknown): string {
  const texts = [memberOf(memberOf(failure, 'error'), 'message'), memberOf(failure, 'message'), failure];
  const text = texts.find((candidate) => typeof candidate === 'string') ?? '';
  return text.replace(/^Error invoking remote method '[^']*': /, '');
}

/** Only a REST failure has a status. */
export function isBadRequest(failure: unknown): boolean {
  return memberOf(failure, 'status') === 400;
}

/** Whether the user may not have what was asked for. Any other failure says nothing about that. */
export function isRefusal(failure: unknown): boolean {
  const status = memberOf(failure, 'status');
  return status === undefined
    ? /(^|: )(unauthorized|not found)$/.test(failureMessage(failure))
    : status === 403 || status === 404;
}

/** The cloud's own words, if it has given any: without what the shell puts around them. */
export function cloudReason(failure: unknown): string | undefined {
  const message = memberOf(memberOf(failure, 'error'), 'message');
  if (typeof message === 'string' && message) return message;
  return /failed with error: .*? Message: (.+)\.$/s.exec(failureMessage(failure))?.[1];
}

/** The text to show to the user, whoever it comes from. */
export function cloudMessage(failure: unknown): string {
  return cloudReason(failure) ?? failureMessage(failure).replace(/^Error: /, '');
}

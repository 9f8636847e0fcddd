import { memberOf } from '#web/shared/objects/member-of';

/** What the cloud said in the body of its answer, else the failure's own text. */
export function failureMessage(failure: unknown): string {
  const texts = [memberOf(memberOf(failure, 'error'), 'message'), memberOf(failure, 'message'), failure];
  return texts.find((text) => typeof text === 'string') ?? '';
}

/** Only a REST failure has a status. */
export function isBadRequest(failure: unknown): boolean {
  return memberOf(failure, 'status') === 400;
}

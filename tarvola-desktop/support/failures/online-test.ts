import { ErrorEnum } from '#common/error.enum';

const requestFailure = /\bapi \w+ to .*? failed with error: ([a-z ]+)\./;

/**
 * Whether a failure is a text of the given kind. Of a cloud request's failure only the word that names the kind
 * counts, because its path and the server's message may hold any word.
 */
export function isFailureOfKind(failure: unknown, kind: ErrorEnum): boolean {
  if (typeof failure !== 'string') return false;
  const word = requestFailure.exec(failure)?.[1];
  return word === undefined ? failure.includes(kind) : word === kind;
}

/** The token could not be renewed, so the request itself has not gone out. */
export const isFailedRenewal = (failure: unknown): boolean => String(failure).startsWith('api post to /api/auth/');

/** True when the failure shows that the cloud answered; false when it counts as out of reach. */
export function isOnlineError(failure: unknown, status500StayOnline = true): boolean {
  if (isFailedRenewal(failure)) return false;
  return (
    isFailureOfKind(failure, ErrorEnum.CLIENT) ||
    isFailureOfKind(failure, ErrorEnum.OTHER_STATUS) ||
    (status500StayOnline && isFailureOfKind(failure, ErrorEnum.SERVER))
  );
}

const fault = /failed with error: [a-z ]+\. Status: (5\d\d|408|429)\b/;

/** True when the cloud has turned the request away without judging it: it is out of order, or has too much to do. */
export function isFault(failure: unknown): boolean {
  return fault.test(String(failure));
}

/** True when the cloud has judged a login, or the token that stands for it, and turned it down. */
export function isRefusedLogin(failure: unknown): boolean {
  return isFailureOfKind(failure, ErrorEnum.CLIENT) && !isFault(failure);
}

/** True when the cloud no longer takes the password with which the user has signed in, also if the shell is offline. */
export function isOutdatedLogin(failure: unknown): boolean {
  return (
    /^api post to \/api\/auth\/login failed with error: [a-z ]+\. Status: 4/.test(String(failure)) && !isFault(failure)
  );
}

/** True when the cloud has seen the request and turned it down, so that sending it again later is of no use. */
export function isRefusal(failure: unknown): boolean {
  return isOnlineError(failure) && !isFault(failure);
}

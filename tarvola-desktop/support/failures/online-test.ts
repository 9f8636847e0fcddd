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

/** True when the failure shows that the cloud answered; false when it counts as out of reach. */
export function isOnlineError(failure: unknown, status500StayOnline = true): boolean {
  return (
    isFailureOfKind(failure, ErrorEnum.CLIENT) ||
    isFailureOfKind(failure, ErrorEnum.OTHER_STATUS) ||
    (status500StayOnline && isFailureOfKind(failure, ErrorEnum.SERVER))
  );
}

/** A gateway has answered for a cloud that is down for the moment. */
const outage = /failed with error: server\. Status: 50[234]\b/;
/** The token could not be renewed, so the request itself has not gone out. */
const failedRenewal = /^api post to \/api\/auth\//;

/** True when the cloud has seen the request and turned it down, so that sending it again later is of no use. */
export function isRefusal(failure: unknown): boolean {
  return isOnlineError(failure) && ![outage, failedRenewal].some((pattern) => pattern.test(String(failure)));
}

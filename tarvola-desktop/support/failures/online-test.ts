import { ErrorEnum } from '#common/error.enum';
import { readRequestFailure, type RequestFailure } from '#common/request-failure';

const requestOf = (failure: unknown): Partial<RequestFailure> => readRequestFailure(String(failure)) ?? {};

/**
 * Whether a failure is a text of the given kind. Of a cloud request's failure only the word that names the kind
 * counts, because its path and the server's message may hold any word.
 */
export function isFailureOfKind(failure: unknown, kind: ErrorEnum): boolean {
  if (typeof failure !== 'string') return false;
  const request = readRequestFailure(failure);
  return request ? request.kind === kind : failure.includes(kind);
}

/** The token could not be renewed, so the request itself has not gone out. */
export const isFailedRenewal = (failure: unknown): boolean => !!requestOf(failure).path?.startsWith('/api/auth/');

/** True when the cloud has turned the request away without judging it: it is out of order, or has too much to do. */
export function isFault(failure: unknown): boolean {
  const { status = 0 } = requestOf(failure);
  return status >= 500 || status === 408 || status === 429;
}

/**
 * True when the failure shows that the cloud answered; false when it counts as out of reach. Whoever clears the flag
 * counts a cloud that did not judge the request as out of reach, too.
 */
export function isOnlineError(failure: unknown, status500StayOnline = true): boolean {
  if (isFailedRenewal(failure) || (!status500StayOnline && isFault(failure))) return false;
  return [ErrorEnum.CLIENT, ErrorEnum.OTHER_STATUS, ErrorEnum.SERVER].some((kind) => isFailureOfKind(failure, kind));
}

/** True when the cloud has judged a login, or the token that stands for it, and turned it down. */
export function isRefusedLogin(failure: unknown): boolean {
  return isFailureOfKind(failure, ErrorEnum.CLIENT) && !isFault(failure);
}

/** True when the cloud no longer takes the password with which the user has signed in, also if the shell is offline. */
export function isOutdatedLogin(failure: unknown): boolean {
  const { path, status = 0 } = requestOf(failure);
  return path === '/api/auth/login' && status >= 400 && !isFault(failure);
}

/** True when a gateway has answered in place of the cloud, which may have done what was asked all the same. */
export function isGatewayAnswer(failure: unknown): boolean {
  const { status = 0 } = requestOf(failure);
  return [502, 504].includes(status) && !isFailedRenewal(failure);
}

/** True when the cloud has seen the request and turned it down, so that sending it again later is of no use. */
export function isRefusal(failure: unknown): boolean {
  return isOnlineError(failure, false);
}

/** True when the cloud has not got, or no longer shows, what the request was about. */
export const isMissing = (failure: unknown): boolean => requestOf(failure).status === 404 && !isFailedRenewal(failure);

import { ErrorEnum } from '#common/error.enum';
import { kindOfStatus } from '#common/request-failure';
import { isOnlineError } from '#desktop/support/failures/online-test';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { ApiResponse, CompleteApiRequest, FailureMarker } from './api-request';
import { bodyPart, failureText } from './failure-report';

const readers = { json: 'json', undefined: 'json', text: 'text', stream: 'buffer' } as const;
const noContent = 204;
const gatewayTimeout = 504;

function kindOf(outcome: ApiResponse | FailureMarker): ErrorEnum {
  if (ApiResponseHelp.isResponseError(outcome)) {
    return outcome === ErrorEnum.REJECT && Lib.offline ? ErrorEnum.OFFLINE_CANCEL : outcome;
  }
  if (outcome.ok) return ErrorEnum.INVALID_JSON;
  if (Lib.offline) return ErrorEnum.OFFLINE_CANCEL;
  return kindOfStatus(outcome.status);
}

/** After a gateway's time-out the cloud may still be working on the request, so that one is not repeated. */
function looksPassing(kind: ErrorEnum, response?: ApiResponse): boolean {
  if (kind === ErrorEnum.SERVER) return response?.status !== gatewayTimeout;
  return kind === ErrorEnum.ABORT || kind === ErrorEnum.REJECT;
}

/** Judges the outcome of one HTTP call. */
export class ApiResponseHelp {
  static readonly isOnlineError = isOnlineError;

  /** Yields the answer's body, or raises the failure text, or raises "retry" once the pause before it is over. */
  static async handle(
    request: CompleteApiRequest,
    outcome: ApiResponse | FailureMarker,
    retryTime: number,
  ): Promise<unknown> {
    const response = ApiResponseHelp.isResponseError(outcome) ? undefined : outcome;
    if (response?.status === noContent) return undefined;
    if (response?.ok) {
      try {
        return response[readers[request.responseType]]();
      } catch {
        if (request.responseType === 'undefined') return undefined;
      }
    }

    const kind = kindOf(outcome);
    const text = failureText(request, kind, response);
    if (!request.hideError) LogUtil.apiError(text + bodyPart(request));
    if (request.retry && looksPassing(kind, response)) {
      await TimeUtil.wait(retryTime);
      if (!Lib.offline) throw ErrorEnum.RETRY;
    }
    throw text;
  }

  static isResponseError(outcome: ApiResponse | FailureMarker): outcome is FailureMarker {
    return typeof outcome === 'string';
  }
}

import type { ErrorEnum } from '#common/error.enum';
import { writeRequestFailure } from '#common/request-failure';
import { failureField, printed } from '#desktop/support/failures/failure-text';
import type { ApiRequest, ApiResponse } from './api-request';

/** Issue reports attach the request log, so a body with one of these fields never goes into it. */
const secretFields = ['password', 'refreshToken', 'code'];
const loggedBodyLength = 500;

function serverMessage(request: ApiRequest, response: ApiResponse): string {
  try {
    return request.errorText ? response.text() : failureField(response.json(), 'message');
  } catch {
    return '';
  }
}

export function failureText(request: ApiRequest, kind: ErrorEnum, response?: ApiResponse): string {
  const { method, path } = request;
  const { status, statusText } = response ?? {};
  const message = response && serverMessage(request, response);
  return writeRequestFailure({ method, path, kind, status, statusText, message });
}

/** What the request log adds to a failure text. */
export function bodyPart({ body }: ApiRequest): string {
  if (body == null) return '';
  if (typeof body === 'object' && secretFields.some((field) => Reflect.get(body, field))) return ' body: hidden';
  try {
    const text = JSON.stringify(body);
    return ` body: ${text.length > loggedBodyLength ? `${text.slice(0, loggedBodyLength)}...` : text}`;
  } catch (failure) {
    return ` error parsing body: ${printed(failure)}`;
  }
}

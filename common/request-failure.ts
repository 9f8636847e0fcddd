import { ErrorEnum } from './error.enum';

/** A request to the cloud that has failed. */
export interface RequestFailure {
  method: string;
  path: string;
  /** One of the words of `ErrorEnum` for cloud requests. */
  kind: string;
  /** Absent when no answer came. */
  status?: number;
  /** What the cloud has said. */
  message?: string;
}

const form = /\bapi (\w+) to (.*?) failed with error: ([a-z ]+)\.(?: Status: (\d+).*?\.)? *(?:Message: (.*)\.)?/s;

/** The one text in which the shell raises it, and in which it reaches the pages. */
export function writeRequestFailure(failure: RequestFailure & { statusText?: string }): string {
  const { method, path, kind, status, statusText = '', message } = failure;
  const statusPart = status ? `Status: ${status} ${statusText}.` : '';
  const messagePart = message ? `Message: ${message}.` : '';
  return `api ${method} to ${path} failed with error: ${kind}. ${statusPart} ${messagePart}`;
}

/** Finds it in a text, which may say around it what else has failed with the request. */
export function readRequestFailure(text: string): RequestFailure | undefined {
  const [, method, path, kind, status, message] = form.exec(text) ?? [];
  return kind ? { method, path, kind, status: status ? Number(status) : undefined, message } : undefined;
}

export function kindOfStatus(status: number): ErrorEnum {
  if (status >= 400 && status <= 499) return ErrorEnum.CLIENT;
  return status >= 500 && status <= 599 ? ErrorEnum.SERVER : ErrorEnum.OTHER_STATUS;
}

/** What the user is told of it: the cloud's own words, if it has given any. */
export function reasonOf({ kind, message }: Pick<RequestFailure, 'kind' | 'message'>): string {
  if (message) return message;
  if (kind === ErrorEnum.CLIENT) return 'Tarvola Web has refused the request';
  return kind === ErrorEnum.SERVER ? 'Tarvola Web could not process the request' : 'Tarvola Web has not answered';
}

/** The text with the reason in place of the request's failure, if it holds one. */
export function inWords(text: string): string {
  const failure = readRequestFailure(text);
  return failure ? text.replace(form, () => reasonOf(failure)) : text;
}

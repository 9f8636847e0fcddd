import { ErrorEnum } from '#common/error.enum';
import { listIn, type ListName, madeOf, type NewRecord } from '#common/records/answers';
import { applyEdit, enteredFor } from '#common/records/edits';
import { CatchUtil } from '#desktop/support/catch.util';
import { isMissing } from '#desktop/support/failures/online-test';
import type { ApiRequest } from './api-request';
import { ApiHelp } from './api.help';
import { ApiService } from './api.service';

export type SendOptions = Omit<ApiRequest, 'method' | 'path'> & { query?: object };

/** A text from outside as one segment of a path. */
export const pathPart = (text: string): string => encodeURIComponent(text.toWellFormed());

/** One row of a resource client's table. */
export function send<Result = unknown>(
  method: ApiRequest['method'],
  path: string,
  { query = {}, ...options }: SendOptions = {},
): Promise<Result> {
  return ApiService.do({ method, path: path + ApiHelp.objectToQueryPath(query), ...options });
}

/** A row whose answer is a list. `names` are the lists that each of its records holds. */
export async function sendForList<One>(
  method: ApiRequest['method'],
  path: string,
  options?: SendOptions,
  names?: readonly ListName<One>[],
): Promise<One[]> {
  return listIn(await send<One[] | null | undefined>(method, path, options), names);
}

/** A row whose answer is the record that the cloud has made of its body. */
export async function sendForMade<Made extends object>(path: string, options: SendOptions): Promise<Made> {
  return madeOf(Object(options.body), await send<Made>('post', path, options));
}

/**
 * A row that changes a record. What the cloud leaves out of its answer may be empty, or as it was sent, so that the record
 * has to be looked up. One that is gone from view by then is taken as it was sent.
 */
export async function sendUpdate<Dto extends { id: number }>(
  path: string,
  record: Dto,
  options?: SendOptions,
): Promise<Dto> {
  const recordPath = `${path}/${record.id}`;
  const answer = await send<Partial<Dto> | undefined>('update', recordPath, { ...options, body: record });
  const isWhole = Object.keys(enteredFor(record)).every((field) => field in (answer ?? {}));
  const current = isWhole
    ? undefined
    : await send<Dto>('get', recordPath).catch(CatchUtil.userUpload('look at the result'));
  // A colour can be the page's own, so only the cloud's record tells whether it has taken one.
  return current
    ? { ...applyEdit(record, {}, current), colorRgbCode: undefined, ...current }
    : { ...record, ...answer };
}

/** Of what is refused, there is nothing to find. */
export const orNothing = <Found>(search: Promise<Found>): Promise<Found | null> =>
  search.catch(CatchUtil.userUpload('search before'));

/** Looks for what the cloud has made of a request whose answer was lost, or said too little. */
export type Search<Made> = () => Promise<Made | undefined>;

/**
 * A row that makes something. What the cloud leaves out of its answer is as it was sent, but the numbers that it has given
 * to the new record and its deployments have to be looked up.
 */
export async function sendAddition<New extends NewRecord, Dto extends NewRecord>(
  path: string,
  record: New,
  { findMade, ...options }: Omit<SendOptions, 'findMade'> & { findMade?: Search<Dto> },
): Promise<Dto> {
  const isNumbered = (answer?: Partial<Dto>): answer is Dto =>
    Boolean(answer?.id && (answer.deployments || !record.deployments));
  const answer = await send<Partial<Dto> | undefined>('add', path, { ...options, body: record, findMade });
  const made = isNumbered(answer) ? answer : await findMade?.();
  if (!made) throw ErrorEnum.NOT_FOUND;
  return madeOf(record, made);
}

/** A row whose answer is plain text. */
export function sendForText(method: ApiRequest['method'], path: string, options?: SendOptions): Promise<string> {
  return send(method, path, { ...options, responseType: 'text' });
}

/** A row whose answer may be empty. */
export function sendForOptional<Result = void>(
  method: ApiRequest['method'],
  path: string,
  options?: SendOptions,
): Promise<Result | undefined> {
  return send(method, path, { ...options, responseType: 'undefined' });
}

/** A row that deletes something. What is missing has been deleted already, if only by an attempt whose answer was lost. */
export async function sendDeletion(path: string, options?: SendOptions): Promise<void> {
  try {
    await sendForOptional('delete', path, options);
  } catch (failure) {
    if (!isMissing(failure)) throw failure;
  }
}

import { type Answer, json } from './answers';
import type { Parameter } from './parameters';

export type HttpMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** One row of an operation table. */
export interface Operation<Parameters extends readonly Parameter[] = readonly Parameter[], Result = unknown> {
  readonly method: HttpMethod;
  /** Relative to the package's base path, with path parameters as `{name}`. */
  readonly path: string;
  /** In call order, the required ones first. */
  readonly parameters: Parameters | readonly [];
  readonly answer: Answer<Result>;
  /** The order of the query keys, where the service's differs from the call order. */
  readonly queryOrder?: readonly string[];
}

export type OperationTable = Readonly<Record<string, Operation>>;

function rowBuilder(method: HttpMethod) {
  return <const Parameters extends readonly Parameter[] = readonly [], Result = unknown>(
    path: string,
    parameters?: Parameters,
    answer?: Answer<Result>,
  ): Operation<NoInfer<Parameters>, NoInfer<Result>> => ({
    method,
    path,
    parameters: parameters ?? [],
    answer: answer ?? json<Result>(),
  });
}

export const get = rowBuilder('GET');
export const post = rowBuilder('POST');
export const put = rowBuilder('PUT');
export const patch = rowBuilder('PATCH');
export const del = rowBuilder('DELETE');

export function withQueryOrder<Row extends Operation>(queryOrder: readonly string[], operation: Row): Row {
  return { ...operation, queryOrder };
}

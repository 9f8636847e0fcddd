export type ParameterLocation = 'path' | 'query' | 'header' | 'body' | 'form';

/** One argument of an operation: what it is called and where it travels. */
export interface Parameter<Value = unknown, Required extends boolean = boolean> {
  readonly name: string;
  readonly location: ParameterLocation;
  readonly required: Required;
  readonly headerName?: string;
  /** Marks a numeric path parameter. */
  readonly format?: 'int32' | 'int64';
  /** Never set: it only carries the argument's type. */
  readonly value?: Value;
}

type Needed<Value> = Parameter<NoInfer<Value>, true>;
type Optional<Value> = Parameter<NoInfer<Value>, false>;

/** What a query accepts where the service does not fix the type. */
export type QueryValue = string | number | boolean | Date;

/** A body whose form belongs to the service and passes through unchanged. */
export type ServiceRecord = NonNullable<unknown>;

export function textPath<Value extends string | number = string>(name: string): Needed<Value> {
  return { name, location: 'path', required: true };
}

export function int32Path(name: string): Needed<number> {
  return { name, location: 'path', required: true, format: 'int32' };
}

export function int64Path(name: string): Needed<number> {
  return { name, location: 'path', required: true, format: 'int64' };
}

/** A list repeats its key once for each element. */
export function query<Value = QueryValue>(name: string): Needed<Value> {
  return { name, location: 'query', required: true };
}

export function optionalQuery<Value = QueryValue>(name: string): Optional<Value> {
  return { name, location: 'query', required: false };
}

export const flag = optionalQuery<boolean>;

export function header(name: string, headerName: string): Needed<string | number> {
  return { name, location: 'header', required: true, headerName };
}

export function body<Value = ServiceRecord>(name: string): Needed<Value> {
  return { name, location: 'body', required: true };
}

/** The id list that lookups and bulk changes take as their body. */
export function idsBody<Id = number>(): Needed<readonly Id[]> {
  return body('requestBody');
}

export function formFile(name: string): Needed<Blob> {
  return { name, location: 'form', required: true };
}

/** A list becomes one part for each file, all under the same name. */
export function optionalFormFile<Value extends Blob | readonly Blob[] = Blob>(name: string): Optional<Value> {
  return { name, location: 'form', required: false };
}

/** The argument list that a list of parameters asks for. */
export type ArgumentsOf<Parameters> = Parameters extends readonly [
  Parameter<infer Value, infer Required>,
  ...infer Rest,
]
  ? Required extends true
    ? [Value, ...ArgumentsOf<Rest>]
    : [(Value | null)?, ...ArgumentsOf<Rest>]
  : [];

import type { HonoRequest } from 'hono';
import { refuse } from './refusal';
import type { CloudStore } from './store/cloud-store';
import type { Account } from './store/state';

/** A request that needs no sign-in. */
export class OpenCall {
  constructor(
    readonly store: CloudStore,
    readonly request: HonoRequest,
    /** The body as it came. Clients label some plain texts as JSON. */
    readonly text: string,
  ) {}

  get state() {
    return this.store.state;
  }

  get origin(): string {
    return new URL(this.request.url).origin;
  }

  /** The number in the path. */
  get id(): number {
    return Number(this.param('id'));
  }

  param(name: string): string {
    return this.request.param(name) ?? '';
  }

  body<Body>(): Body {
    try {
      return JSON.parse(this.text) ?? refuse(400, 'The body is empty.');
    } catch {
      return refuse(400, 'The request needs a JSON body.');
    }
  }

  list<Element>(): Element[] {
    const body = this.body<Element[]>();
    return Array.isArray(body) ? body : refuse(400, 'The body has to be a list.');
  }

  query(name: string): string {
    return this.request.query(name) ?? refuse(400, `Required parameter '${name}' is not present.`);
  }

  flag(name: string, whenAbsent = false): boolean {
    const value = this.request.query(name);
    return value === undefined ? whenAbsent : value === 'true';
  }

  /** A list in the query, whether its key is repeated or its values are joined by commas. */
  values(name: string): string[] {
    return (this.request.queries(name) ?? []).flatMap((value) => value.split(',')).filter(Boolean);
  }

  ids(name: string): number[] {
    return this.values(name).map(Number);
  }
}

/** A request of a signed-in user. */
export class Call extends OpenCall {
  constructor(
    { store, request, text }: OpenCall,
    readonly account: Account,
  ) {
    super(store, request, text);
  }

  get email(): string {
    return this.account.user.email;
  }
}

/** A handler's result is sent as JSON; nothing gives an empty body, and a `Response` goes out as it is. */
export type Route<Context = Call> = readonly [
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  path: string,
  handle: (call: Context) => unknown,
];

/** The path segment of `OpenCall.id`. */
export const ID = ':id{-?[0-9]+}';

export function jsonText(text: string): Response {
  return new Response(text, { headers: { 'Content-Type': 'application/json' } });
}

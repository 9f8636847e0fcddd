import { setTimeout as delay } from 'node:timers/promises';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { MiddlewareHandler } from 'hono';

/** What goes wrong with the requests that match. Of several faults the newest one applies. */
export interface Fault {
  /** A regular expression, searched in the path with its query. Absent: every request. */
  path?: string;
  method?: string;
  /** Lets so many matching requests pass first. */
  after?: number;
  /** Absent: until the faults are cleared. */
  times?: number;
  delayMs?: number;
  /** Holds the request until the faults are cleared, and then serves it. */
  stall?: boolean;
  /** Closes the connection without an answer. */
  cut?: boolean;
  /** Serves the request, and then closes the connection, or answers with `status`, in place of the answer. */
  loseAnswer?: boolean;
  /** Every request after this one is cut, until the faults are cleared. */
  outage?: boolean;
  /** Of the answer. Before one of success, the request is served. */
  status?: number;
  /** The `message` of the answer's JSON body. */
  message?: string;
  /** The whole body of the answer, in place of the message. */
  body?: string;
}

export interface RecordedRequest {
  method: string;
  /** With the query. */
  path: string;
  headers: Record<string, string>;
  body: string;
  /** Absent while there is no answer. */
  status?: number;
  wasCut?: boolean;
}

/** Keeps a long session from filling the memory. */
const MOST_RECORDED_REQUESTS = 5000;

/** Records the requests that arrive, and spoils those that a fault matches. */
export class Traffic {
  requests: RecordedRequest[] = [];
  private faults: Fault[] = [];
  private stalled = Promise.withResolvers<void>();

  constructor(private readonly isRecording: boolean) {}

  addFault(fault: Fault): void {
    this.faults.unshift({ ...fault });
  }

  clearFaults(): void {
    this.faults = [];
    this.stalled.resolve();
    this.stalled = Promise.withResolvers();
  }

  readonly middleware: MiddlewareHandler<{ Bindings: HttpBindings }> = async (context, next) => {
    const { method, raw, url } = context.req;
    const { pathname, search } = new URL(url);
    const request: RecordedRequest = { method, path: pathname + search, headers: context.req.header(), body: '' };
    if (this.isRecording) {
      // The identity server reads its requests from the socket itself.
      if (!pathname.startsWith('/realms/')) request.body = await raw.clone().text();
      if (this.requests.push(request) > MOST_RECORDED_REQUESTS) this.requests.shift();
    }

    const fault = this.takeFault(request);
    if (fault.delayMs) await delay(fault.delayMs, undefined, { ref: false });
    if (fault.stall) await this.stalled.promise;
    const { socket } = context.env.incoming;
    if (fault.outage) this.addFault({ cut: true });
    if (fault.loseAnswer) await next();
    if (fault.cut || (fault.loseAnswer && !fault.status) || (socket.destroyed && (fault.stall || fault.delayMs))) {
      request.wasCut = true;
      socket.destroy();
      return RESPONSE_ALREADY_SENT;
    }
    if (fault.status) {
      if (fault.status < 400 && !fault.loseAnswer) await next();
      const body = fault.body ?? JSON.stringify({ message: fault.message ?? 'A fault was asked for.' });
      context.res = new Response(body || null, {
        status: fault.status,
        headers: { 'Content-Type': 'application/json' },
      });
    } else {
      await next();
    }
    request.status = context.res.status;
    return context.res;
  };

  private takeFault({ method, path }: RecordedRequest): Fault {
    for (const fault of this.faults) {
      if (fault.times === 0 || (fault.method ?? method).toUpperCase() !== method) continue;
      if (!new RegExp(fault.path ?? '').test(path)) continue;
      if (fault.after) {
        fault.after--;
        continue;
      }
      if (fault.times) fault.times--;
      return fault;
    }
    return {};
  }
}

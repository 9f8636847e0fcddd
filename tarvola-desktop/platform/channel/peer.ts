/*
 * Carries events and requests over a connection that can be replaced while listeners and handlers
 * stay registered. A request gets an id and waits in a map until `receive` brings an answer with
 * the same id, or until `disconnect` rejects it. Incoming requests go to the router, and their
 * results return through the `reply` given with the message, not through the current connection.
 */
import type { Channel, Handler, Messages } from '../interfaces/channel';
import { RequestRouter } from './request-router';
import { decode, encode, failureText, type WireMessage } from './wire';

export type Transmit = (bytes: Uint8Array) => void;

/** One end of a link, in a page or in the shell. The shell's end outlives the pages that connect to it in turn. */
export class Peer implements Messages {
  private readonly listeners = new Map<string, Handler[]>();
  private readonly waiting = new Map<number, { resolve: Handler; reject(error: Error): void }>();
  private transmit?: Transmit;
  /**
   * Pending until `connect` resolves it. `disconnect` puts a new one in its place, so whoever asks
   * for `connected` afterwards waits for the next connection.
   */
  private connection = Promise.withResolvers<void>();
  private lastId = 0;

  constructor(
    private readonly onListenerFailure: (error: unknown) => void,
    private readonly router: Channel = new RequestRouter(),
  ) {}

  get connected(): Promise<void> {
    return this.connection.promise;
  }

  connect(transmit: Transmit): void {
    this.disconnect();
    this.transmit = transmit;
    this.connection.resolve();
  }

  /** Ends the given connection, or whichever there is, and fails the requests that wait on it. */
  disconnect(transmit = this.transmit): void {
    // A late goodbye from an earlier connection names its own `transmit` and so leaves the newer
    // connection alone.
    if (!transmit || transmit !== this.transmit) return;
    this.transmit = undefined;
    this.connection = Promise.withResolvers();
    for (const { reject } of this.waiting.values()) reject(new Error('The connection was closed'));
    this.waiting.clear();
  }

  send(name: string, ...args: unknown[]): void {
    // Without a connection the event is dropped silently, whereas `invoke` rejects.
    this.transmit?.(encode({ type: 'event', name, args }));
  }

  on(name: string, listener: Handler): void {
    this.listeners.set(name, [...(this.listeners.get(name) ?? []), listener]);
  }

  invoke<Result = unknown>(name: string, ...args: unknown[]): Promise<Result> {
    return new Promise((resolve, reject) => {
      if (!this.transmit) throw new Error('The connection was closed');
      const id = ++this.lastId;
      // Encoding comes before the entry in `waiting`, so arguments that cannot be encoded reject
      // the call and leave nothing behind.
      const bytes = encode({ type: 'request', id, name, args });
      this.waiting.set(id, { resolve, reject });
      this.transmit(bytes);
    });
  }

  handle(name: string, handler: Handler): void {
    this.router.handle(name, handler);
  }

  /** Throws for a malformed message. An answer goes to `reply`, so that it can never reach a later page. */
  receive(bytes: Uint8Array, reply: Transmit): void {
    const message = decode(bytes);
    if (message.type === 'request') void this.answer(message, reply);
    else if (message.type === 'event') this.notify(message.name, message.args);
    else this.settle(message);
  }

  private async answer({ id, name, args }: WireMessage & { type: 'request' }, reply: Transmit): Promise<void> {
    try {
      // Encoding the result inside the `try` lets a value that cannot be encoded reach the caller
      // as a failure too.
      reply(encode({ type: 'answer', id, value: await this.router.dispatch(name, args) }));
    } catch (failure) {
      reply(encode({ type: 'failure', id, text: failureText(failure) }));
    }
  }

  private notify(name: string, args: unknown[]): void {
    for (const listener of this.listeners.get(name) ?? []) {
      // `Promise.try` also catches what a listener throws at once, so the remaining listeners
      // still run.
      Promise.try(() => Reflect.apply(listener, undefined, args)).catch(this.onListenerFailure);
    }
  }

  private settle(message: WireMessage & { type: 'answer' | 'failure' }): void {
    const caller = this.waiting.get(message.id);
    // An answer may come after its request was rejected. Ids go on counting across connections, so
    // it cannot settle a newer request.
    if (!caller) return;
    this.waiting.delete(message.id);
    if (message.type === 'answer') Reflect.apply(caller.resolve, undefined, [message.value]);
    else caller.reject(new Error(message.text));
  }
}

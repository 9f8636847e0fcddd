/*
 * Keeps one handler for each request name and calls it with the request's arguments.
 */
import type { Channel, Handler } from '../interfaces/channel';

export class RequestRouter implements Channel {
  private readonly handlers = new Map<string, Handler>();

  handle(name: string, handler: Handler): void {
    if (this.handlers.has(name)) throw new Error(`A handler for '${name}' is already registered`);
    this.handlers.set(name, handler);
  }

  names(): string[] {
    return [...this.handlers.keys()];
  }

  /**
   * Because it is async, a missing name or a handler that throws becomes a rejection, which `Peer`
   * sends back as a failure.
   */
  async dispatch(name: string, args: unknown[]): Promise<unknown> {
    const handler = this.handlers.get(name);
    if (!handler) throw new Error(`No handler registered for '${name}'`);
    return Reflect.apply(handler, undefined, args);
  }
}

/** Arguments arrive as the other side sent them; their types are the contract of whoever registers the name. */
export type Handler = (...args: never[]) => unknown;

/** The request router that serves the bridges of the login and main windows. */
export interface Channel {
  /** A name can be registered only once. */
  handle(name: string, handler: Handler): void;
  names(): string[];
  /** Runs a request as a page would. */
  dispatch(name: string, args: unknown[]): Promise<unknown>;
}

/** One end of the link between a page and the shell; both ends look alike. */
export interface Messages {
  /** Sends a notification, which is dropped when nobody is there. */
  send(name: string, ...args: unknown[]): void;
  on(name: string, listener: Handler): void;
  /** Sends a request. A failure arrives as an `Error` whose message is the text form of what was raised. */
  invoke<Result = unknown>(name: string, ...args: unknown[]): Promise<Result>;
  handle(name: string, handler: Handler): void;
}

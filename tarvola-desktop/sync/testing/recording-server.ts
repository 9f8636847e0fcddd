import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';

export interface RecordedRequest {
  method: string;
  url: string;
  headers: IncomingHttpHeaders;
  body: Buffer;
}

export type Responder = (response: ServerResponse, request: RecordedRequest) => unknown;

/** Answers with a status and a body; anything but a text or bytes goes as JSON. */
export const answer =
  (body: unknown, status = 200): Responder =>
  (response) =>
    response.writeHead(status).end(typeof body === 'string' || Buffer.isBuffer(body) ? body : JSON.stringify(body));

/** A loopback HTTP server that notes every request and answers as the test tells it to. */
export class RecordingServer {
  readonly requests: RecordedRequest[] = [];
  respond: Responder = answer([]);

  private readonly server = createServer(async (incoming, response) => {
    const { method = '', url = '', headers } = incoming;
    const body = await buffer(incoming).catch(() => undefined);
    if (!body) return;
    const request = { method, url, headers, body };
    this.requests.push(request);
    this.respond(response, request);
  });

  /** Yields the server's address. */
  async start(): Promise<string> {
    await once(this.server.listen(0, '127.0.0.1'), 'listening');
    return `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`;
  }

  async stop(): Promise<void> {
    const closed = new Promise((resolve) => this.server.close(resolve));
    this.server.closeAllConnections();
    await closed;
  }
}

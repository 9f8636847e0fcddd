import { request as sendRequest, type IncomingMessage, type ServerResponse } from 'node:http';
import { connect } from 'node:net';
import { pipeline, type Duplex } from 'node:stream';

const host = '127.0.0.1';

/** A server that is not up yet drops the connection, so that loading the page fails and can be tried again. */
export function forwardRequest(port: number, request: IncomingMessage, response: ServerResponse): void {
  const { url: path, method, headers } = request;
  const forwarded = sendRequest({ host, port, path, method, headers }, (answer) => {
    response.writeHead(answer.statusCode ?? 502, answer.headers);
    pipeline(answer, response, () => undefined);
  });
  forwarded.on('error', () => response.destroy());
  request.pipe(forwarded);
}

/** Carries the development server's live-reload socket. */
export function forwardUpgrade(port: number, request: IncomingMessage, socket: Duplex, head: Buffer): void {
  const forwarded = connect(port, host);
  const headers = Object.entries(request.headers).map(([name, value]) => `${name}: ${String(value)}\r\n`);
  forwarded.write(`GET ${request.url} HTTP/1.1\r\n${headers.join('')}\r\n`);
  forwarded.write(head);
  pipeline(socket, forwarded, socket, () => undefined);
}

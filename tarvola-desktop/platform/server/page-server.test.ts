/*
 * Runs a real PageServer on a loopback port over a temporary folder and talks to it with plain
 * HTTP requests and WebSockets. The tests share that one server and send the application's host
 * and origin unless they override them. They cover which file a path gives, which scripts a policy
 * allows, and which sockets are let in and to which peer they lead.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { Peer } from '../channel/peer';
import { decode, encode } from '../channel/wire';
import { applicationHost, applicationOrigin, socketPath, socketProtocol } from '../origin';
import { applicationPolicy } from './content-security-policy';
import { PageServer } from './page-server';

const folder = mkdtempSync(join(tmpdir(), 'tarvola-pages-'));
const server = new PageServer(join(folder, 'assets'));
/**
 * The connection goes to the loopback address, while these headers name the host and origin that
 * the server insists on.
 */
const ownHeaders = { host: applicationHost, origin: applicationOrigin };
let port: number;

beforeAll(async () => {
  // Each file holds its own path as its content, so a body tells which file was sent. The file
  // private.txt lies beside the served folders, not in them.
  for (const file of ['web/index.html', 'web/main.js', 'assets/page.html', 'private.txt']) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    writeFileSync(join(folder, file), file);
  }
  server.serveApplication(join(folder, 'web/index.html'));
  port = await server.listen();
});

afterAll(() => {
  server.close();
  rmSync(folder, { recursive: true });
});

/**
 * Headers given by a test are spread last and so replace the usual ones.
 */
const request = (path: string, headers = {}) =>
  new Promise<IncomingMessage>((resolve) =>
    get({ host: '127.0.0.1', port, path, headers: { ...ownHeaders, ...headers } }, resolve),
  );

// A path without an extension, such as /collars/12, falls back to the entry page, but a missing
// .js does not. An escaped slash survives URL parsing and turns into "../private.txt" only when
// findFile decodes it, where the check for the folder stops it. The malformed escape makes
// decoding throw, which also ends as 404.
test.each([
  { path: '/main.js', answer: 'web/main.js' },
  { path: '/collars/12', answer: 'web/index.html' },
  { path: '/_shell/page.html', answer: 'assets/page.html' },
  { path: '/missing.js', answer: 404 },
  { path: '/../private.txt', answer: 404 },
  { path: '/..%2fprivate.txt', answer: 404 },
  { path: '/_shell/..%2fprivate.txt', answer: 404 },
  { path: '/%00%zz.js', answer: 404 },
  { path: '/main.js', headers: { host: 'rebound.example' }, answer: 403 },
  { path: '/main.js', headers: { origin: 'https://foreign.example' }, answer: 403 },
])('$path with $headers gives $answer', async ({ path, headers, answer }) => {
  const response = await request(path, headers);
  const body = await text(response);
  expect(response.statusCode === 200 ? body : response.statusCode).toBe(answer);
});

/**
 * The lazy match stops at the first semicolon and so takes in one directive only.
 */
const scriptsIn = (policy: unknown) => /script-src (.*?);/.exec(String(policy))?.[1];
const providersScripts = "'self' https://*.googleapis.com https://*.gstatic.com blob: 'unsafe-eval'";

test.each([
  { settings: {}, scripts: providersScripts },
  { settings: { mapScriptHost: 'https://maps.example' }, scripts: "'self' https://maps.example blob: 'unsafe-eval'" },
  { settings: { mapTilesUrl: 'https://tiles.example/{z}/{x}/{y}' }, scripts: "'self'" },
])('with the settings $settings the application runs scripts from $scripts', ({ settings, scripts }) => {
  expect(scriptsIn(applicationPolicy(settings))).toBe(scripts);
});

// Holds while TARVOLA_PAGE_SETTINGS does not change the maps, because the server builds its
// application policy from that variable.
test("only the application's own page may run the map provider's script", async () => {
  const [application, other] = await Promise.all(['/map', '/_shell/page.html'].map((path) => request(path)));
  expect(scriptsIn(application.headers['content-security-policy'])).toBe(providersScripts);
  expect(scriptsIn(other.headers['content-security-policy'])).toBe("'self'");
});

/**
 * Each peer answers with its own name, so the reply shows which peer a secret has led to.
 */
function admitWindow(name: string) {
  const peer = new Peer(console.error);
  peer.handle('name', () => name);
  return server.sockets.admit(peer);
}

async function connect(secret: string, headers = {}): Promise<WebSocket> {
  const socket = new WebSocket(`ws://127.0.0.1:${port}${socketPath}`, [socketProtocol, secret], {
    headers: { ...ownHeaders, ...headers },
  });
  // A refused handshake emits an error, which makes this wait reject with a message that contains
  // the status.
  await once(socket, 'open');
  return socket;
}

async function askName(socket: WebSocket) {
  socket.send(encode({ type: 'request', id: 1, name: 'name', args: [] }));
  const [bytes] = await once(socket, 'message');
  return decode(bytes);
}

test('a socket needs our host, our origin and a secret that still holds', async () => {
  const { secret, revoke } = admitWindow('main');
  await expect(connect('guess')).rejects.toThrow('403');
  // The true address and port are refused too, since only the application's host name counts.
  await expect(connect(secret, { host: `127.0.0.1:${port}` })).rejects.toThrow('403');
  await expect(connect(secret, { origin: 'https://foreign.example' })).rejects.toThrow('403');

  const socket = await connect(secret);
  revoke();
  // The close event comes in a later turn of the event loop, so listening after the revocation
  // misses nothing.
  await once(socket, 'close');
  await expect(connect(secret)).rejects.toThrow('403');
});

test.each([
  ['cut-off bytes', Uint8Array.of(0xdc, 0xff)],
  ['a value that is no message', Uint8Array.of(7)],
  ['a text', 'hello'],
])('each secret reaches its own window, and %s close only the sender', async (_, garbage) => {
  const [main, login] = await Promise.all(['main', 'login'].map((name) => connect(admitWindow(name).secret)));
  expect(await askName(login)).toMatchObject({ value: 'login' });
  login.send(garbage);
  await once(login, 'close');
  // An answer here shows that the bad message has harmed neither the server nor the other window's
  // socket.
  expect(await askName(main)).toMatchObject({ value: 'main' });
  main.close();
});

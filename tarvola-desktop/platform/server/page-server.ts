/*
 * Serves every page under one fixed origin from a loopback port. A request first has its host and
 * origin checked, then gets its policy headers, and then its path decides between the start page,
 * the built assets, the page settings and the application. The application comes either from a
 * folder or from a development server, depending on which serve method was called last. Socket
 * upgrades pass through the same origin check and end in ChannelSockets or at the development
 * server.
 */
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { basename, dirname, join, relative, resolve, sep } from 'node:path';
import type { Duplex } from 'node:stream';
import type { Pages } from '../interfaces/pages';
import { applicationHost, applicationOrigin, socketPath } from '../origin';
import { ChannelSockets } from './channel-sockets';
import { applicationPolicy, type MapSettings, strictPolicy } from './content-security-policy';
import { forwardRequest, forwardUpgrade } from './development-proxy';
import { pageSettingsPath, sendPageSettings } from './page-settings';
import { startPage } from './start-page';
import { findFile, findRoute, isInside, sendFile } from './static-files';

const assetsPrefix = '/_shell/';
const startPrefix = '/_window/';

/** The loopback server behind the application's origin: built pages over HTTP, requests over sockets. */
export class PageServer implements Pages {
  readonly sockets = new ChannelSockets();
  /** Takes the place of the settings that the pages were built with. */
  private readonly pageSettings: MapSettings | null = JSON.parse(process.env['TARVOLA_PAGE_SETTINGS'] || 'null');
  /**
   * Must stand below the page settings, because fields are initialised in order.
   */
  private readonly applicationPolicy = applicationPolicy(this.pageSettings ?? {});
  private root?: { entryPage: string } | { port: number };
  private readonly server = createServer((request, response) => {
    // A failure while answering, such as a window name with a malformed escape, ends the
    // connection instead of becoming an unhandled rejection.
    this.respond(request, response).catch(() => response.destroy());
  }).on('upgrade', (request, connection, head) => this.upgrade(request, connection, head));

  constructor(private readonly assetsFolder: string) {}

  /** Answers the port. */
  async listen(): Promise<number> {
    // Port 0 lets the system pick a free one. A failure to listen rejects this wait.
    await once(this.server.listen(0, '127.0.0.1'), 'listening');
    const address = this.server.address();
    if (!address || typeof address === 'string') throw new Error('The page server has no port');
    return address.port;
  }

  close(): void {
    // Closing alone would wait for requests that are still running.
    this.server.close().closeAllConnections();
  }

  serveApplication(entryPage: string): string {
    // Until one of the two serve methods has set a root, application paths are answered with 404.
    this.root = { entryPage };
    return `${applicationOrigin}/`;
  }

  serveDevelopmentServer(port: number): string {
    this.root = { port };
    return `${applicationOrigin}/`;
  }

  addressOf(file: string): string {
    const absolute = resolve(this.assetsFolder, file);
    if (!isInside(this.assetsFolder, absolute)) throw new Error(`Not among the built pages: ${file}`);
    // Segments are encoded one by one so that the slashes between them stay: "a b/page.html"
    // becomes "/_shell/a%20b/page.html". On Windows this also turns backslashes into slashes.
    const path = relative(this.assetsFolder, absolute).split(sep).map(encodeURIComponent).join('/');
    return applicationOrigin + assetsPrefix + path;
  }

  /** The page that a new window starts with. The browser remembers a window's place by this path. */
  startAddress(windowName: string): string {
    return applicationOrigin + startPrefix + encodeURIComponent(windowName);
  }

  private async respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Browsers leave the origin out of ordinary navigations, so a missing one counts as our own
    // here. An upgrade has to name it.
    const { host, origin = applicationOrigin } = request.headers;
    if (host !== applicationHost || origin !== applicationOrigin) return void response.writeHead(403).end();
    if (request.method !== 'GET' && request.method !== 'HEAD') return void response.writeHead(405).end();

    // Parsing drops the query and resolves plain dot segments, but leaves percent escapes for
    // findFile to decode and check.
    const path = new URL(request.url ?? '/', applicationOrigin).pathname;
    const isOwnPage = path.startsWith(startPrefix) || path.startsWith(assetsPrefix);
    // Set before the branches so that it covers each of them. On a forwarded answer, a header of
    // the same name from the development server takes its place.
    response.setHeader('Content-Security-Policy', isOwnPage ? strictPolicy : this.applicationPolicy);
    response.setHeader('Cross-Origin-Resource-Policy', 'same-origin');
    if (path.startsWith(startPrefix)) {
      response
        .writeHead(200, { 'Content-Type': 'text/html' })
        .end(startPage(decodeURIComponent(path.slice(startPrefix.length))));
    } else if (path.startsWith(assetsPrefix)) {
      await sendFile(response, await findFile(this.assetsFolder, path.slice(assetsPrefix.length)));
    } else if (path === pageSettingsPath && this.pageSettings) {
      sendPageSettings(response, this.pageSettings);
    } else if (path === '/favicon.ico') {
      // The browser asks for this by itself, as the icon of each window whose page names no other.
      await sendFile(response, join(this.assetsFolder, 'icon.svg'));
    } else if (this.root && 'port' in this.root) {
      forwardRequest(this.root.port, request, response);
    } else {
      await sendFile(response, this.root && (await this.findApplicationFile(this.root.entryPage, path, request)));
    }
  }

  private async findApplicationFile(entryPage: string, path: string, request: IncomingMessage) {
    const folder = dirname(entryPage);
    // An existing file wins over a route, so /main.js gives the script while /collars/12 gives the
    // entry page.
    return (await findFile(folder, path)) ?? findRoute(folder, basename(entryPage), path, request);
  }

  private upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    // Node hands over an upgraded connection without an error listener, and an error that nobody
    // listens for would end the process.
    connection.on('error', () => connection.destroy());
    if (request.headers.host === applicationHost && request.headers.origin === applicationOrigin) {
      if (request.url === socketPath) {
        // A false answer has left the connection untouched, so the plain HTTP refusal below can
        // still be written to it.
        if (this.sockets.upgrade(request, connection, head)) return;
      } else if (this.root && 'port' in this.root) {
        return forwardUpgrade(this.root.port, request, connection, head);
      }
    }
    connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
  }
}

/*
 * Extends the shared fixtures with a connected trial shell and with web servers that live as long
 * as one test. Playwright sets up a fixture only for tests that ask for it.
 */
import { createServer, type RequestListener, type Server } from 'node:http';
import { listenOnFreePort } from '../../../scripts/launch/free-port';
import { test as base } from '../../support/fixtures';
import { connectTrial, trialOptions, type Trial } from './trial';

interface Fixtures {
  trial: Trial;
  /** Starts a web server that is none of ours, and answers its address. */
  foreignSite(listener: RequestListener): Promise<string>;
}

export const test = base.extend<Fixtures>({
  trial: async ({ launch }, use) => use(await connectTrial(await launch(trialOptions))),

  // oxlint-disable-next-line no-empty-pattern
  async foreignSite({}, use) {
    const servers: Server[] = [];
    await use(async (listener) => {
      const server = createServer(listener);
      servers.push(server);
      return `http://127.0.0.1:${await listenOnFreePort(server)}`;
    });
    // Closing stops new connections, and those still open are then ended, as they would keep the
    // server running.
    for (const server of servers) server.close().closeAllConnections();
  },
});
